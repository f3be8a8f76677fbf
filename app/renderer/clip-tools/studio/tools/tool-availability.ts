import {
  type CollectionResult,
  isEditedResult,
  isVerticalResult,
  type ResultOrientation,
  resultProjectId,
} from '../../../features/collection-results/index.ts'

export const CLIPS_STUDIO_TOOLS = ['sentences', 'captions', 'framing', 'hook', 'quality'] as const
export type ClipsStudioTool = (typeof CLIPS_STUDIO_TOOLS)[number]

export type ToolInputs = {
  sourceOrientation: ResultOrientation | null
  isSourceLoading: boolean
  isAdvanced: boolean
  speech: 'loading' | 'spoken' | 'silent'
}

export type ToolUnavailableReason = 'not_for_this_result' | 'while_loading' | 'while_preparing'

export function toolUnavailableReason(
  tool: ClipsStudioTool,
  result: CollectionResult,
  { sourceOrientation, isSourceLoading, isAdvanced, speech }: ToolInputs,
): ToolUnavailableReason | null {
  const isEdited = isEditedResult(result)
  if (isEdited && resultProjectId(result)) {
    if (isAdvanced) return 'not_for_this_result'
    if (isSourceLoading) return 'while_loading'
  }
  const whilePreparing = result.status === 'generating' ? 'while_preparing' : null
  switch (tool) {
    case 'sentences':
      return null
    case 'captions':
      if (isEdited || speech === 'silent') return 'not_for_this_result'
      return speech === 'loading' ? 'while_loading' : whilePreparing
    case 'framing':
      if (!isVerticalResult(result) || sourceOrientation === 'vertical')
        return 'not_for_this_result'
      return isSourceLoading ? 'while_loading' : whilePreparing
    case 'hook':
      if (!isVerticalResult(result) || isAdvanced) return 'not_for_this_result'
      return isSourceLoading ? 'while_loading' : null
    case 'quality':
      return result.hasQualityAnalysis ? null : 'not_for_this_result'
  }
}

export function availableTools(result: CollectionResult, inputs: ToolInputs) {
  return CLIPS_STUDIO_TOOLS.flatMap((id) => {
    const reason = toolUnavailableReason(id, result, inputs)
    const isPreparing = reason === 'while_preparing'
    return reason === null || isPreparing ? [{ id, isPreparing }] : []
  })
}
