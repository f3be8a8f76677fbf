import type { DebuggingSession } from './debugging-connection.ts'

/**
 * The browser would ask in a bubble of its own, and the window has no place to take a refusal
 * back. This holds for one origin, over whatever the profile remembers; the system's own privacy
 * settings still apply.
 */
export const grantCaptureDevices = (browser: DebuggingSession, origin: string): void => {
  for (const name of ['camera', 'microphone']) {
    browser
      .send('Browser.setPermission', { origin, permission: { name }, setting: 'granted' })
      .catch((error: unknown) => console.error(`Could not let the page use the ${name}`, error))
  }
}
