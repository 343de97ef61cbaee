// Both ends of bench/program/relay: with the argument "ollama", the scripted Ollama; with Quorin's process ID, the
// devices.
import { generateKeyPairSync, randomUUID, sign } from 'node:crypto';
import { once } from 'node:events';
import fs from 'node:fs';
import http from 'node:http';
import https from 'node:https';
import { createInterface } from 'node:readline';
import { text } from 'node:stream/consumers';
import { setTimeout as sleep } from 'node:timers/promises';

const now = () => Number(process.hrtime.bigint()) / 1e6;
const ports = { Quorin: 11435, nginx: 11436 };

async function answer(request, response) {
  const { frames = 0, pause = 0 } = JSON.parse((await text(request)) || '{}');
  for (let i = 0; i < frames; ++i) {
    if (!response.write(JSON.stringify({ model: 'bench', response: 'word', done: false, sent: now() }) + '\n'))
      await once(response, 'drain');
    if (pause) await sleep(pause);
  }
  response.end();
}

async function post(port, path, body, headers = {}) {
  const request = https.request({ host: '127.0.0.1', port, path, headers, method: 'POST', agent: false, rejectUnauthorized: false });
  return (await once(request.end(JSON.stringify(body)), 'response'))[0];
}

// Creates a device for each request, because the rate limit would refuse so many from a single one.
async function newDevice() {
  const { publicKey, privateKey } = generateKeyPairSync('ed25519');
  const device_id = randomUUID();
  const public_key_base64 = Buffer.from(publicKey.export({ format: 'jwk' }).x, 'base64url').toString('base64');
  await text(await post(ports.Quorin, '/ext/register', { device_id, public_key_base64 }));
  const iat = Math.floor(Date.now() / 1000);
  const signed = [{ alg: 'EdDSA' }, { device_id, iat, exp: iat + 300 }]
    .map(piece => Buffer.from(JSON.stringify(piece)).toString('base64url')).join('.');
  return { Authorization: `Bearer ${signed}.${sign(null, Buffer.from(signed), privateKey).toString('base64url')}` };
}

async function measure(name, devices, body) {
  const delays = [];
  const start = now();
  await Promise.all(devices.map(async headers => {
    const lines = createInterface({ input: await post(ports[name], '/api/generate', body, headers) });
    await once(lines.on('line', line => delays.push(now() - JSON.parse(line).sent)), 'close');
  }));
  const time = now() - start;
  const median = Float64Array.from(delays).sort()[delays.length >> 1];
  console.log(`${name}: ${devices.length} clients, ${delays.length} frames in ${time.toFixed()} ms, median delay ${median.toFixed(2)} ms`);
}

if (process.argv[2] === 'ollama') {
  http.createServer({ noDelay: true }, answer).listen(11434, '127.0.0.1');
} else {
  const devices = [];
  while (devices.length < 100) devices.push(await newDevice());
  for (const name in ports) await measure(name, devices.slice(0, 4), { frames: 300, pause: 10 });
  for (const name in ports) await measure(name, devices, { frames: 2000 });
  for (const frames of [100_000, 500_000]) {
    await measure('Quorin', devices.slice(0, 1), { frames });
    console.log(fs.readFileSync(`/proc/${process.argv[2]}/status`, 'utf8').match(/VmHWM.*/)[0]);
  }
}
