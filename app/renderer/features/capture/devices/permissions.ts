import { useEffect } from 'react'

/** Tells a refusal from a device that is missing or busy. */
export function isAccessDenied(error: unknown): boolean {
  return error instanceof Error && ['NotAllowedError', 'SecurityError'].includes(error.name)
}

export async function hasCameraAndMicPermission(): Promise<boolean> {
  try {
    const answers = await Promise.all([
      navigator.permissions.query({ name: 'camera' }),
      navigator.permissions.query({ name: 'microphone' }),
    ])
    return answers.every(({ state }) => state === 'granted')
  } catch {
    return false
  }
}

export function useAutoStartWhenPermitted(start: () => unknown): void {
  useEffect(() => {
    let isWanted = true
    void hasCameraAndMicPermission().then((isGranted) => isGranted && isWanted && start())
    return () => {
      isWanted = false
    }
  }, [start])
}
