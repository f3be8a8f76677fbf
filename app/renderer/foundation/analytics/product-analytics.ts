import type { CaptureOptions } from 'posthog-js'

export type ProductAnalytics = {
  track: (eventName: string, properties: object, options?: CaptureOptions) => void
  identify: (userId: string, people: Readonly<Record<string, unknown>>) => void
  reset: () => void
}

// The service's own address: the page's origin has nothing that would pass events on.
const INGESTION_URL = 'https://eu.i.posthog.com'
const MAX_TRIES = 20

let isStarted = false
let loaded: ProductAnalytics | undefined

export async function loadProductAnalytics(token: string, address = INGESTION_URL): Promise<void> {
  if (!token || isStarted) return
  isStarted = true
  try {
    const { default: library } = await import('posthog-js')
    library.init(token, {
      api_host: address,
      debug: false,
      respect_dnt: false,
      persistence: 'localStorage',
      autocapture: false,
      capture_pageview: false,
      disable_session_recording: true,
      disable_external_dependency_loading: true,
      // The application steers its browser, so the library takes every person for a robot.
      opt_out_useragent_filter: true,
      property_denylist: ['$browser_type'],
      loaded: (client) => {
        loaded = {
          track: (eventName, properties, options) => {
            client.capture(eventName, { ...properties }, options)
          },
          identify: (userId, people) => client.identify(userId, { ...people }),
          reset: () => client.reset(),
        }
      },
    })
  } catch (error) {
    console.warn('Product analytics could not be loaded', error)
  }
}

export function loadedProductAnalytics(): ProductAnalytics | undefined {
  return loaded
}

/** Waits for the library for a while; a call that it never hears is dropped. */
export function withProductAnalytics(
  call: (analytics: ProductAnalytics) => void,
  retryDelayMs: number,
): void {
  retryUntil(() => {
    if (loaded) call(loaded)
    return loaded !== undefined
  }, retryDelayMs)
}

export function retryUntil(attempt: () => boolean, delayMs: number, triesLeft = MAX_TRIES): void {
  if (attempt() || triesLeft === 0) return
  setTimeout(() => retryUntil(attempt, delayMs, triesLeft - 1), delayMs)
}
