/*
 * Sorts failed device requests into two issues, and starts a capture unasked where camera and
 * microphone were both granted before.
 */
import { useEffect } from 'react'

/** Why a device did not open: it was refused, or it is missing or busy. */
export type DeviceIssue = 'denied' | 'unavailable'

export function deviceIssueOf(error: unknown): DeviceIssue {
  const isRefused =
    error instanceof Error && ['NotAllowedError', 'SecurityError'].includes(error.name)
  return isRefused ? 'denied' : 'unavailable'
}

export async function hasCameraAndMicPermission(): Promise<boolean> {
  try {
    const answers = await Promise.all([
      navigator.permissions.query({ name: 'camera' }),
      navigator.permissions.query({ name: 'microphone' }),
    ])
    return answers.every(({ state }) => state === 'granted')
  } catch {
    // A browser that does not know these permission names rejects the query, which counts as not
    // granted.
    return false
  }
}

export function useAutoStartWhenPermitted(start: () => unknown): void {
  useEffect(() => {
    let isWanted = true
    void hasCameraAndMicPermission().then((isGranted) => isGranted && isWanted && start())
    return () => {
      // An answer that comes after unmount, or after `start` changed, starts nothing.
      isWanted = false
    }
  }, [start])
}
