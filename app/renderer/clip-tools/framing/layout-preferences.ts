import { layoutTemplateById, sceneFaceCount } from '../layouts/geometry/index.ts'
import type { SceneSubject } from './scenes/index.ts'

const LAYOUT_PREFERENCES_KEY = 'kavrix.highlights.layoutPreferences'

/** The layout last chosen for each kind of scene. */
type LayoutPreferences = Readonly<Record<string, unknown>>

export function layoutPreferenceKey(scene: SceneSubject): string {
  return `${scene.kind}:${sceneFaceCount(scene)}`
}

export function preferredLayoutOf(
  preferences: LayoutPreferences,
  scene: SceneSubject,
): string | undefined {
  const id = scene.kind !== 'content' && preferences[layoutPreferenceKey(scene)]
  return typeof id === 'string' ? layoutTemplateById(id)?.id : undefined
}

export function readLayoutPreferences(): LayoutPreferences {
  try {
    const stored: unknown = JSON.parse(localStorage.getItem(LAYOUT_PREFERENCES_KEY) ?? '{}')
    return stored instanceof Object && !Array.isArray(stored) ? { ...stored } : {}
  } catch {
    return {}
  }
}

export function writeLayoutPreference(key: string, layoutId: string): void {
  try {
    const preferences = { ...readLayoutPreferences(), [key]: layoutId }
    localStorage.setItem(LAYOUT_PREFERENCES_KEY, JSON.stringify(preferences))
  } catch {
    // The choice itself is in the document; only the habit is not remembered.
  }
}
