import type { CollectionResult } from '../../features/collection-results/index.ts'
import type { ToolInputs } from '../studio/index.ts'

export const CLIP_RESULT: CollectionResult = {
  id: 'clip',
  kind: 'clip',
  title: 'A clip',
  thumbnailUrl: null,
  videoUrl: null,
  range: null,
  sourceRange: null,
  durationSeconds: 30,
  score: null,
  isCustom: false,
  status: 'ready',
  progress: null,
  tag: null,
  projectId: 'clip',
  orientation: 'vertical',
  hasQualityAnalysis: true,
}

export const SPOKEN_LANDSCAPE: ToolInputs = {
  sourceOrientation: 'horizontal',
  isSourceLoading: false,
  isAdvanced: false,
  speech: 'spoken',
}
