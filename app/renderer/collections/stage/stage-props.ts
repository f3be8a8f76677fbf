/*
 * What the stage's players share; a null editorHref offers no editor.
 */
import type { CollectionResult } from '../../features/collection-results/index.ts'

export type StageProps = {
  result: CollectionResult
  editorHref: string | null
  isCompact?: boolean
  stageClassName?: string
}
