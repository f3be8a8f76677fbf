import type { StoredMedia } from '../media/media-record.ts'
import { Refusal } from '../server/answer.ts'
import type { Brief } from './brief.ts'
import type { StoredRun } from './stored-run.ts'

/** Why a run is not begun, and which checks its owner may wave through. */
export type RunRefusal = Pick<StoredRun, 'reason' | 'reasons' | 'overridableChecks'>

const LENGTH_CHECK = 'source_length'
const MIN_SOURCE_MS = 3_000

const TOO_SHORT: RunRefusal = {
  reason: LENGTH_CHECK,
  reasons: ['The source is too short to cut anything from it'],
  overridableChecks: [LENGTH_CHECK],
}
const HAND_EDITED: RunRefusal = {
  reason: 'base_project',
  reasons: ['The base project references no file an agent run generated'],
  overridableChecks: [],
}

/** A new result is made of videos only; a change of an old one needs no source. */
export function checkSources({ baseProject }: Brief, sources: StoredMedia[]): void {
  if (sources.length === 0 && !baseProject) throw new Refusal(400, 'AgentRunMediaNotFoundException')
  if (sources.some(({ contentKind }) => contentKind !== 'VIDEO')) {
    throw new Refusal(400, 'AgentRunMediaNotUsableException')
  }
}

export function refusalOf(
  { brief, overriddenChecks, mishap }: Pick<StoredRun, 'brief' | 'overriddenChecks' | 'mishap'>,
  sources: StoredMedia[],
): RunRefusal | undefined {
  if (mishap?.outcome === 'hand-edited') return HAND_EDITED
  if (brief.baseProject || overriddenChecks.includes(LENGTH_CHECK)) return undefined
  const isTooShort = sources.every(({ durationMs }) => (durationMs ?? Infinity) < MIN_SOURCE_MS)
  return isTooShort ? TOO_SHORT : undefined
}
