import type { Subscribe } from '@kavrix/desktop-bridge'
import type { BridgeRuntime } from '@kavrix/desktop-shell'

/** The main process alone sends on event channels, so their payloads pass unchecked. */
export const subscribeToChannel =
  <Payload>(runtime: BridgeRuntime, channel: string): Subscribe<Payload> =>
  (listener) => {
    // A receiver of its own per call: each unsubscribe removes exactly one.
    const receiver = (payload: unknown): void => listener(payload as Payload)
    runtime.on(channel, receiver)
    return () => runtime.off(channel, receiver)
  }
