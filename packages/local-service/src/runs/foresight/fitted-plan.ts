import type { Meanings } from '../../meaning/likely-passages.ts'
import type { HeardVideo } from '../../media/heard-video.ts'
import { withPlanLines } from '../../requests/index.ts'
import { askedIn } from '../asked/asked-in.ts'
import type { Named } from '../asked/named.ts'
import type { Brief } from '../brief.ts'
import { countJoined } from '../choice/joined-clips.ts'
import { momentsFor } from '../choice/moments.ts'
import type { Moment } from '../clips/moment.ts'
import { isClear } from '../film/likeness.ts'
import { meantPassagesOf } from '../film/meant-passages.ts'
import { filmFor } from '../film/run-film.ts'
import type { Shown } from '../record/changed-clips.ts'
import type { Taken } from '../record/taken.ts'
import { type Correction, openedFor, ruledOut, withFewer } from './corrections.ts'
import { remarksOnDoubts } from './doubts.ts'
import { isOnlyGuessed, type Nothing, nothingIn } from './nothing-found.ts'
import { remarksOnChoice, remarksOnLength } from './remarks.ts'

/** As much of a brief as its videos hold, and what there is to say of that before anybody pays. */
export type Foreseen = {
  brief: Brief
  moments: Moment[]
  remarks: string[]
  /** Set where nothing answers it */
  nothing?: Nothing
}

export type Known = {
  videos: HeardVideo[]
  taken: Taken[]
  shown?: Shown
  named: Named
  /** Whoever pays sees first what is only told in other words. */
  isShown: boolean
}

/**
 * What keeps a story from being shown again: clips that are there. Whoever names one gets all of it, also
 * where a summary has a part of it, or a clip that is gone.
 */
const takenFor = ({ clips }: Brief, { taken, named }: Known): Taken[] =>
  named.topic
    ? taken.filter(
        ({ projectId, isOfSummary }) =>
          !isOfSummary &&
          (!clips || !projectId || clips.some((clip) => clip.projectId === projectId)),
      )
    : taken

/**
 * Whoever has said where clips begin and end, or which of them are put together, and wants nothing else, leaves nothing
 * to choose.
 */
function onlyCut(brief: Brief, { videos, shown }: Known): Moment[] {
  const film = filmFor(brief, videos, { shown })
  const clips = shown?.clips ?? []
  const count = clips.length + countJoined(brief, film)
  const isOfCuts = clips.every(({ cut }) => cut) && count > 0 && count === brief.outputs
  return isOfCuts ? momentsFor(brief, film) : []
}

/** A plan that its films don't hold as it is, once that is changed of it */
async function corrected(
  brief: Brief,
  { lines, outputs = brief.outputs, remarks = [], named }: Correction,
  known: Known,
  meanings: Meanings,
): Promise<Foreseen> {
  const request = withPlanLines(brief.request, lines)
  const beside = { ...known, named: { ...known.named, ...named } }
  const next = await fittedPlan({ ...brief, request, outputs }, beside, meanings)
  return { ...next, remarks: [...remarks, ...next.remarks] }
}

/** As much of a plan as its films hold */
export async function fittedPlan(
  brief: Brief,
  known: Known,
  meanings: Meanings,
): Promise<Foreseen> {
  const cut = onlyCut(brief, known)
  if (cut.length > 0) return { brief, moments: cut, remarks: remarksOnLength(cut) }
  const { videos, named, isShown } = known
  const asked = askedIn(videos, brief)
  const without = ruledOut(asked, named, videos)
  if (without) return corrected(brief, without, known, meanings)
  const taken = takenFor(brief, known)
  const film = filmFor(brief, videos, { ...known, taken: asked.topic ? taken : known.taken })
  const meant = await meantPassagesOf(brief, film, meanings)
  // Where nobody speaks, nobody can tell which further clip is about a topic.
  const isTold =
    !asked.isMore || !asked.topic || videos.some(({ hearing }) => hearing.kind === 'heard')
  const moments = isTold ? momentsFor(brief, film, meant) : []
  const unanswered = async (): Promise<Foreseen> => {
    const nothing = await nothingIn(brief, asked, film, { taken, meanings })
    return { brief, moments, remarks: [], nothing }
  }
  if (moments.length === 0) {
    const opened = isTold ? openedFor(brief, asked, named) : undefined
    const next = opened && (await corrected(brief, opened, known, meanings))
    // What is only shown again is offered to nobody.
    return next && (opened.named || !next.nothing) ? next : unanswered()
  }
  if (brief.goal === 'CLIPS' && moments.length < brief.outputs)
    return corrected(brief, withFewer(brief, asked, moments, film), known, meanings)
  const { isSaid, isSure } = meant.wanted[0] ?? {}
  const isMeant = isSaid || isSure || (isShown && isClear(meant.wanted))
  if (!isMeant && isOnlyGuessed(brief, asked, moments)) return unanswered()
  const doubts = await remarksOnDoubts(brief, asked, film, moments, meanings)
  return {
    brief,
    moments,
    remarks: [...remarksOnChoice(brief, videos, moments, meant), ...doubts],
  }
}
