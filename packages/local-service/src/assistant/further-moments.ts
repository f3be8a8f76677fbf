import type { MediaShelf } from '../media/media-shelf.ts'
import type { Transcripts } from '../media/transcripts.ts'
import { askedOf } from '../requests/index.ts'
import type { Brief } from '../runs/brief.ts'
import type { Taken } from '../runs/clips.ts'
import type { HeardVideo } from '../runs/heard-video.ts'
import { momentsFor } from '../runs/moments.ts'
import { REPLIES } from './replies.ts'
import { withAddition } from './wish.ts'

type Collaborators = { media: MediaShelf; transcripts: Pick<Transcripts, 'wordsOf'> }
type FurtherPlan = { brief: Brief; remarks: string[] }

const videosOf = (brief: Brief, { media, transcripts }: Collaborators): HeardVideo[] =>
  brief.media.flatMap((mediaId) => {
    const source = media.get(mediaId)
    if (!source) return []
    const words = transcripts.wordsOf(source)
    return { source, hearing: words.length > 0 ? { kind: 'heard', words } : { kind: 'silent' } }
  })

/**
 * As much of a brief for more clips as there are moments beside those that were delivered. Their
 * videos have been heard by then, so nobody has to start a run to learn that there is nothing left.
 */
export function furtherPlanOf(
  brief: Brief,
  latestText: string,
  taken: Taken[],
  collaborators: Collaborators,
): FurtherPlan | undefined {
  const { topic, isMore } = askedOf(brief.request)
  if (taken.length === 0 || !isMore || brief.goal !== 'CLIPS') return { brief, remarks: [] }
  const videos = videosOf(brief, collaborators)
  const left = momentsFor(brief, videos, taken).length
  if (left > 0) {
    const fewer = left === 1 ? REPLIES.oneLeft : REPLIES.fewerLeft
    const remarks = left < brief.outputs ? [fewer.replace('{count}', String(left))] : []
    return { brief: { ...brief, outputs: left }, remarks }
  }
  // Who only wants more gets something else; who names the topic again does not.
  if (!topic || askedOf(latestText).topic) return undefined
  const request = withAddition(brief.request, 'about anything else')
  const open = furtherPlanOf({ ...brief, request }, latestText, taken, collaborators)
  const remark = REPLIES.topicExhausted.replace('{topic}', () => topic.phrase)
  return open && { ...open, remarks: [remark, ...open.remarks] }
}
