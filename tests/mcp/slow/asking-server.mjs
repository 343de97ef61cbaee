// A server on the protocol's SDK whose tool asks the client back. It serves stdio, or HTTP when PORT is set.
import { randomUUID } from 'node:crypto';
import { createServer } from 'node:http';

const sdk = file => import(`${process.argv[2]}/@modelcontextprotocol/sdk/dist/esm/${file}.js`);
const { EmptyResultSchema } = await sdk('types');
const server = new (await sdk('server/mcp')).McpServer({ name: 'asking', version: '1' });

server.registerTool('ask', {}, async ({ sendRequest }) => {
  const answers = [];
  // Its requests are numbered from 0, so the fourth has the id of the call that waits.
  for (const method of ['ping', 'ping', 'ping', 'ping', 'roots/list'])
    answers.push(await sendRequest({ method }, EmptyResultSchema).then(() => 'pong', error => error.code));
  return { content: [{ type: 'text', text: answers.join() }] };
});

if (process.env.PORT) {
  const transport = new (await sdk('server/streamableHttp')).StreamableHTTPServerTransport({ sessionIdGenerator: randomUUID });
  await server.connect(transport);
  createServer((request, response) => transport.handleRequest(request, response)).listen(process.env.PORT);
} else {
  await server.connect(new (await sdk('server/stdio')).StdioServerTransport());
}
