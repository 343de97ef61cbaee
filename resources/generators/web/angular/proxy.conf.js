module.exports = {
  '/api/': {
    target: '<%backend.url%>',
    secure: false,
    changeOrigin: true,
    // The backend takes these pages for its own, whatever their address here is.
    configure: (proxy) => proxy.on('proxyReq', (request, { headers }) => {
      if (headers.origin?.endsWith(`//${headers.host}`)) request.removeHeader('origin');
    }),
  },
};
