import type { MediaShelf } from '../media/media-shelf.ts'
import type { Transcripts } from '../media/transcripts.ts'
import { askedOf } from '../requests/index.ts'
import type { Brief } from '../runs/brief.ts'
import type { Taken } from '../runs/clips.ts'
import type { HeardVideo } from '../runs/heard-video.ts'
import { momentsFor } from '../runs/moments.ts'

type Collaborators = { media: MediaShelf; transcripts: Pick<Transcripts, 'wordsOf'> }

/**
 * How many of the clips that a brief asks for can be made beside those that were delivered. Their
 * videos have been heard by then, so nobody has to start a run to learn that there is nothing left.
 */
export function furtherMomentsOf(
  brief: Brief,
  taken: Taken[],
  { media, transcripts }: Collaborators,
): number {
  if (taken.length === 0 || !askedOf(brief.request).isMore) return brief.outputs
  const videos = brief.media.flatMap((mediaId): HeardVideo[] => {
    const source = media.get(mediaId)
    if (!source) return []
    const words = transcripts.wordsOf(source)
    return [{ source, hearing: words.length > 0 ? { kind: 'heard', words } : { kind: 'silent' } }]
  })
  return momentsFor(brief, videos, taken).length
}
