import { BRIDGE_GLOBAL, type DesktopBridge } from '@kavrix/desktop-bridge'

export class DesktopBridgeMissingError extends Error {
  override readonly name = 'DesktopBridgeMissingError'

  constructor() {
    super('The Kavrix desktop bridge is not available outside the desktop app')
  }
}

/** The page is the desktop application exactly when its window holds the bridge. */
export function hasDesktopBridge(): boolean {
  return typeof window !== 'undefined' && BRIDGE_GLOBAL in window
}

export function requireDesktopBridge(): DesktopBridge {
  if (!hasDesktopBridge()) throw new DesktopBridgeMissingError()
  return (window as unknown as Record<typeof BRIDGE_GLOBAL, DesktopBridge>)[BRIDGE_GLOBAL]
}

/** Opens a path of the service's website in the system browser. */
export async function openWebPage(path: string): Promise<void> {
  await requireDesktopBridge().shell.openWebPage(path)
}
