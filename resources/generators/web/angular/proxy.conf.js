%% if backend.need
%% else
const { existsSync, readFileSync } = require('fs');

const settings = `${__dirname}/../backend/.env`;
const [, port = '<%backend.port%>'] = /^\s*PORT\s*=\s*["']?(\d+)/m.exec(existsSync(settings) ? readFileSync(settings, 'utf8') : '') || [];

%% end
module.exports = {
  '/api/': {
%% if backend.need
    target: 'http://127.0.0.1:<%backend.port%>',
%% else
    target: `http://127.0.0.1:${port}`,
%% end
    secure: false,
    changeOrigin: true,
    // The backend rejects unknown origins, but these pages can be served from any origin.
    configure: (proxy) => proxy.on('proxyReq', (request, { headers }) => {
      if (headers.origin?.endsWith(`//${headers.host}`)) request.removeHeader('origin');
    }),
  },
};
