import { askedOf, countNamed, type Reading, resultsNamed } from '../../requests/index.ts'
import { isMade, type PlannedClip } from '../../runs/brief.ts'
import { formOf, type Wish } from '../wish.ts'
import { lengthLinesOf } from './length-lines.ts'
import type { PresentPlan } from './present.ts'

/** All clips that there are to be, also the new ones that look like any other. */
export function clipsWanted({ clips = [], count = 1 }: Wish): PlannedClip[] {
  const missing = Math.max(0, count - clips.filter(isMade).length)
  const added = Array.from({ length: missing }, (): PlannedClip => ({ becomes: 'new' }))
  return [...clips, ...added]
}

type Look = Pick<PlannedClip, 'aspect' | 'lasting'>

function lookIn(said: Reading, plan: PresentPlan): Look {
  const { aspect } = said.looks
  const [, lasting] = lengthLinesOf(said, plan)[0] ?? []
  return { ...(aspect && aspect !== 'own' && { aspect }), ...(lasting && { lasting }) }
}

function withLook(clip: PlannedClip, look: Look): PlannedClip {
  const isAsLong = (clip.becomes === 'kept' || clip.isAsLong) && !look.lasting
  const becomes = clip.becomes === 'kept' ? 'changed' : clip.becomes
  return { ...clip, becomes, ...look, isAsLong: isAsLong || undefined }
}

/** "One of them square", "the last one 15 seconds": a plan in which these get a look of their own. */
export function withOwnLooks(wish: Wish, plan: PresentPlan): Wish {
  const { latest, request, count } = wish
  const { ofSome } = latest?.said ?? {}
  if (!ofSome || formOf(wish) !== 'clips') return wish
  const all = clipsWanted(wish)
  const open = all.filter(({ becomes }) => becomes !== 'replaced')
  const { projectIds = [], titles = [] } = wish.before?.results ?? {}
  // "The soup one", of clips with a topic each, is known before it is made.
  const topics = [...(askedOf(request, count).shares ?? [])]
  const names = open.map(({ projectId }) =>
    projectId ? titles[projectIds.indexOf(projectId)]! : (topics.shift()?.phrase ?? ''),
  )
  const looks = new Map<PlannedClip, Look>()
  for (const said of ofSome) {
    const { mark, text } = said.passages[0]!
    const taken = open.flatMap((clip, at) => (looks.has(clip) ? at : []))
    const free = open.filter((clip) => isMade(clip) && !looks.has(clip))
    const meant =
      mark === 'results'
        ? resultsNamed(text, names, taken).map((at) => open[at]!)
        : free.slice(0, countNamed(text, open.length) ?? 1)
    for (const clip of meant) looks.set(clip, lookIn(said, plan))
  }
  const clips = all.map((clip) => (looks.has(clip) ? withLook(clip, looks.get(clip)!) : clip))
  if (looks.size === 0) return wish
  return {
    ...wish,
    clips,
    count: count === undefined ? count : clips.filter(isMade).length,
    latest: { ...latest!, isChange: true },
  }
}
