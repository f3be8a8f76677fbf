/* Lets every request go straight to the network: the page's files already lie on this computer. */

self.addEventListener('install', (event) => {
  self.skipWaiting()
  if (!event.addRoutes) return
  const rule = { condition: { requestMethod: 'GET' }, source: 'network' }
  event.waitUntil(Promise.resolve(event.addRoutes(rule)).catch(() => {}))
})

self.addEventListener('activate', (event) => {
  event.waitUntil(self.clients.claim())
})
