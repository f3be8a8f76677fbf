/*
 * Builds the plan that leads to exactly the wanted clips. Each wanted clip is traced to one that
 * is there or counted as new; both groups become entries, and their results fill the rest of the
 * plan.
 */
import { type PlanLine, withPlanLines } from '../../packages/local-service/src/requests/index.ts'
import type { Brief } from '../../packages/local-service/src/runs/brief.ts'
import { entriesOf } from './changed-clips.ts'
import type { Chat } from './chat.ts'
import type { Clip } from './clip.ts'
import { newEntries } from './new-clips.ts'
import type { WantedClip } from './notation.ts'
import type { Entry } from './result.ts'
import { sourcesOf } from './sources.ts'

function requestFor(added: Entry[], { there }: Chat): string {
  const topics = added.flatMap(({ result }) => result?.topics ?? [])
  const lines = topics.map((topic): PlanLine => ['Clips about', `1 × ${topic}`])
  // Two new clips, one with a topic, read "2 clips" with one line for that topic. Once clips are
  // there, their own number is told instead.
  if (there.length === 0) return withPlanLines(`${added.length} clips`, lines)
  const others: PlanLine[] = [['About', 'anything'], ...lines, ['Moments', 'others']]
  return withPlanLines(`${there.length} clips`, added.length > 0 ? others : [])
}

/** The plan behind which just these clips are there */
export function rightPlan(wanted: WantedClip[], text: string, chat: Chat): Brief {
  const sources = sourcesOf(wanted, chat.there)
  // Compares the very objects, and undefined picks the wanted clips without a source.
  const madeOf = (clip?: Clip) => wanted.filter((want) => sources.get(want) === clip)
  const changed = chat.there.flatMap((clip) => entriesOf(clip, madeOf(clip), chat))
  const added = newEntries(madeOf(undefined), text, chat)
  const entries = [...changed, ...added]
  // Entries without a result make nothing; if none has one, outputs is 0 and no run is needed.
  const results = entries.flatMap(({ result }) => result ?? [])
  return {
    goal: 'CLIPS',
    request: requestFor(added, chat),
    format: { aspect: results[0]?.aspect ?? '9:16' },
    outputs: results.length,
    language: 'en',
    platforms: [],
    media: [chat.mediaId],
    baseProject: null,
    tier: 'standard',
    level: 'basic',
    clips: entries.map(({ clip }) => clip),
    isForeseen: true,
    results,
  }
}
