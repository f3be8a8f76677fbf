/**
 * Passes the window's online, offline and pagehide events, and the document's turning hidden, on
 * to callbacks until the returned function is called. The state at the start is not reported, just
 * later events.
 */
export type ConnectivityListeners = {
  onOnline: () => void
  onOffline: () => void
  onHidden: () => void
  onPageHide: () => void
}

/** Returns what stops the watching. */
export function watchConnectivity(listeners: ConnectivityListeners): () => void {
  const { onOnline, onOffline, onHidden, onPageHide } = listeners
  // The four registrations share one signal, so a single abort removes them together.
  const stop = new AbortController()
  const { signal } = stop
  const onVisibility = () => {
    // The event also fires when the page becomes visible again, which is not passed on.
    if (document.visibilityState === 'hidden') onHidden()
  }
  window.addEventListener('online', onOnline, { signal })
  window.addEventListener('offline', onOffline, { signal })
  window.addEventListener('pagehide', onPageHide, { signal })
  document.addEventListener('visibilitychange', onVisibility, { signal })
  return () => stop.abort()
}
