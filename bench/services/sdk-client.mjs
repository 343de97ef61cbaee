// sdk-client.mjs NODE_MODULES SERVER: makes the same calls as ToolServerBench with the SDK's client, and prints how
// many milliseconds they took.
const [modules, server] = process.argv.slice(2);
const sdk = file => import(`${modules}/@modelcontextprotocol/sdk/dist/esm/client/${file}.js`);
const client = new (await sdk('index')).Client({ name: 'bench', version: '1' });
await client.connect(new (await sdk('stdio')).StdioClientTransport({ command: 'node', args: [server], stderr: 'ignore' }));
await client.listTools();

const begin = performance.now();
for (let call = 0; call < 1000; ++call) await client.callTool({ name: 'echo', arguments: { message: 'hello' } });
console.log(Math.round(performance.now() - begin));
await client.close();
