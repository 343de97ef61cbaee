// The steps of bench/program/remote. "pair CERTIFICATE" stores a pairing in the guest's keyring. "measure" plays both
// Ollama and the program that sends the requests.
import { execFileSync } from 'node:child_process';
import { generateKeyPairSync, randomUUID, sign, X509Certificate } from 'node:crypto';
import { once } from 'node:events';
import fs from 'node:fs';
import http from 'node:http';
import https from 'node:https';
import os from 'node:os';
import { text } from 'node:stream/consumers';
import { setTimeout as sleep } from 'node:timers/promises';

const [ollama, host, guest] = [11434, 11435, 11436];
const base64 = key => Buffer.from(key, 'base64url').toString('base64');

// The clock starts once there's a connection, because a real dictation doesn't need one to reach its own program.
async function post(port, path, body, headers = {}) {
  const isPlain = port === ollama;
  const options = { host: '127.0.0.1', port, path, headers, method: 'POST', agent: false, rejectUnauthorized: false };
  const request = (isPlain ? http : https).request(options);
  await once((await once(request, 'socket'))[0], isPlain ? 'connect' : 'secureConnect');
  const start = performance.now();
  const answer = await text((await once(request.end(JSON.stringify(body)), 'response'))[0]);
  return { answer, time: performance.now() - start };
}

async function register(port) {
  const { privateKey } = generateKeyPairSync('ed25519');
  const { x, d } = privateKey.export({ format: 'jwk' });
  const device_id = randomUUID();
  await post(port, '/ext/register', { device_id, public_key_base64: base64(x) });
  const iat = Math.floor(Date.now() / 1000);
  const signed = [{ alg: 'EdDSA' }, { device_id, iat, exp: iat + 300 }]
    .map(piece => Buffer.from(JSON.stringify(piece)).toString('base64url')).join('.');
  const token = `${signed}.${sign(null, Buffer.from(signed), privateKey).toString('base64url')}`;
  return { deviceId: device_id, key: base64(d), headers: { Authorization: `Bearer ${token}` } };
}

async function pair(certificate) {
  const { deviceId, key } = await register(host);
  const certFingerprintSHA256 = new X509Certificate(fs.readFileSync(certificate)).fingerprint256.replaceAll(':', '');
  const config = JSON.stringify({
    deviceId, certFingerprintSHA256, macPubkeyFingerprintSHA256: '', hostName: 'host', host: '127.0.0.1', port: host,
    mode: 'lan', model: 'bench', pairedAt: new Date().toISOString().replace(/\.\d+/, ''),
  });
  for (const [name, input] of Object.entries({ config, privkey: key })) {
    const attributes = ['xdg:schema', 'com.quorin.Secret', 'account', `com.quorin.remote.${name}`];
    execFileSync('secret-tool', ['store', '--label', name, ...attributes], { input });
  }
}

async function measure() {
  const server = http.createServer({ noDelay: true }, async (request, response) => {
    await text(request);
    response.end(JSON.stringify({ model: 'bench', response: 'Noted.', done: true }) + '\n');
  }).listen(ollama, '127.0.0.1');
  const ways = [
    { name: 'Ollama directly', port: ollama, path: '/api/generate', times: [] },
    { name: 'through the host', port: host, path: '/api/generate', times: [], ...(await register(host)) },
    { name: 'through both', port: guest, path: '/ext/complete', times: [], ...(await register(guest)) },
  ];
  for (let i = 0; i < 55; ++i) { // a device may make 60 requests per minute
    for (const { name, port, path, headers, times } of ways) {
      const { answer, time } = await post(port, path, { model: 'bench', prompt: 'Take a note.', stream: false }, headers);
      if (!answer.includes('Noted.')) throw new Error(`${name}: ${answer}`);
      times.push(time);
      await sleep(50);
    }
  }
  server.close();
  for (const { name, times } of ways) {
    const sorted = Float64Array.from(times).sort();
    const at = share => sorted[Math.floor(share * sorted.length)].toFixed(1);
    console.log(`${name}: median ${at(0.5)} ms, best ${at(0)}, nine in ten within ${at(0.9)}`);
  }
  console.log(`load: ${os.loadavg()[0]}`);
}

await { pair, measure }[process.argv[2]](process.argv[3]);
