// A server built with the protocol's SDK. Its tool sends requests to the client. It uses stdio, or HTTP if PORT is set.
import { randomUUID } from 'node:crypto';
import { createServer } from 'node:http';

const sdk = file => import(`${process.argv[2]}/@modelcontextprotocol/sdk/dist/esm/${file}.js`);
const { EmptyResultSchema } = await sdk('types');
const server = new (await sdk('server/mcp')).McpServer({ name: 'asking', version: '1' });

server.registerTool('ask', {}, async ({ sendRequest }) => {
  const answers = [];
  // The server's requests are numbered from 0, so one of them has the same ID as the client's call, which is still waiting.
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
