import { storedRecord } from '../../foundation/stored-values/index.ts'
import { layoutTemplateById, sceneFaceCount } from '../layouts/geometry/index.ts'
import type { SceneSubject } from './scenes/index.ts'

/** The layout last chosen for each kind of scene. */
const storedPreferences = storedRecord('kavrix.highlights.layoutPreferences')

type LayoutPreferences = Readonly<Record<string, unknown>>

/** Of streams, and where the kind of content is not known, nothing stands in front. */
export function layoutPreferenceKey(scene: SceneSubject, contentType?: string | null): string {
  const key = `${scene.kind}:${sceneFaceCount(scene)}`
  return contentType && contentType !== 'STREAM' ? `${contentType}:${key}` : key
}

export function preferredLayoutOf(
  preferences: LayoutPreferences,
  scene: SceneSubject,
): string | undefined {
  const id = scene.kind !== 'content' && preferences[layoutPreferenceKey(scene)]
  return typeof id === 'string' ? layoutTemplateById(id)?.id : undefined
}

export const readLayoutPreferences = storedPreferences.read

export function writeLayoutPreference(key: string, layoutId: string): void {
  storedPreferences.write({ ...storedPreferences.read(), [key]: layoutId })
}
