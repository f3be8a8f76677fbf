import type { RecorderLayout } from '../geometry/index.ts'
import type { RecordMode } from '../recorder/index.ts'

export type SourceFlags = { screenActive: boolean; camVisible: boolean }

/** The layout to change to when a source has come or gone, if any. */
export function automaticLayoutOf(
  mode: RecordMode,
  before: SourceFlags,
  now: SourceFlags,
): RecorderLayout | undefined {
  if (now.camVisible !== before.camVisible) {
    if (!now.camVisible) return 'solo_full'
    if (now.screenActive) return 'pip_br'
  }
  if (now.screenActive === before.screenActive) return undefined
  if (!now.screenActive) return 'solo_full'
  return mode !== 'screen' || now.camVisible ? 'pip_br' : undefined
}
