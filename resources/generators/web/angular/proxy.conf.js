module.exports = {
  '/api/': {
    target: 'http://127.0.0.1:<%backend.port%>',
    secure: false,
    changeOrigin: true,
    // The backend takes these pages for its own, whatever their address here is.
    configure: (proxy) => proxy.on('proxyReq', (request, { headers }) => {
      if (headers.origin?.endsWith(`//${headers.host}`)) request.removeHeader('origin');
    }),
  },
};
