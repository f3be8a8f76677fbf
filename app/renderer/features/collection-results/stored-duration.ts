import {
  compositionDurationTicks,
  readEditorDocument,
  ticksToSeconds,
} from '@kavrix/editor-document'

/** The length of a stored document, of ours or of the older editor's. */
export function storedDurationSecondsOf(data: Record<string, unknown>): number | null {
  const seconds: unknown =
    'format' in data ? documentSecondsOf(data) : Object(data.timeline).fitDuration
  return typeof seconds === 'number' && Number.isFinite(seconds) && seconds > 0 ? seconds : null
}

function documentSecondsOf(data: unknown): number | null {
  try {
    return ticksToSeconds(compositionDurationTicks(readEditorDocument(data).project))
  } catch {
    return null
  }
}
