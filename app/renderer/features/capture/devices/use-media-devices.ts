import { useEffect, useState } from 'react'

import { logRefusal } from './display-capture.ts'

/** Devices have names only once access was granted: a new `refreshKey` lists them again. */
export function useMediaDevices(
  kind: 'audioinput' | 'videoinput',
  refreshKey: unknown,
): readonly MediaDeviceInfo[] {
  const [devices, setDevices] = useState<readonly MediaDeviceInfo[]>([])
  useEffect(() => {
    const listening = new AbortController()
    const { signal } = listening
    const list = () =>
      void navigator.mediaDevices?.enumerateDevices().then((all) => {
        if (!signal.aborted) setDevices(all.filter((one) => one.kind === kind && one.deviceId))
      }, logRefusal)
    list()
    navigator.mediaDevices?.addEventListener('devicechange', list, { signal })
    return () => listening.abort()
    // oxlint-disable-next-line react/exhaustive-effect-dependencies -- the key only asks for a new list
  }, [kind, refreshKey])
  return devices
}
