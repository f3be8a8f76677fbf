/*
 * Labels the search shortcut by the browser's user agent, showing "⌘K" until hydration, before
 * which navigator is not read.
 */
import { useIsHydrated } from '../../design-system/index.ts'

const APPLE_DEVICES = /Macintosh|iPhone|iPad|iPod/

function searchShortcutLabel(userAgent: string): string {
  return APPLE_DEVICES.test(userAgent) ? '⌘K' : 'Ctrl+K'
}

export function useSearchShortcutLabel(): string {
  return useIsHydrated() ? searchShortcutLabel(navigator.userAgent) : '⌘K'
}
