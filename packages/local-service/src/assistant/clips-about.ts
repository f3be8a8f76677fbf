import { isMentioned, wordsWithin } from '../choosing/index.ts'
import type { MediaShelf } from '../media/media-shelf.ts'
import type { Transcripts } from '../media/transcripts.ts'
import { topicNamed } from '../requests/index.ts'
import type { Brief } from '../runs/brief.ts'
import type { ChangedClips } from '../runs/delivered.ts'
import type { Taken } from '../runs/moment.ts'
import type { StoredConversation } from './conversation-shelf.ts'
import type { Wish } from './wish.ts'

type Collaborators = {
  media: Pick<MediaShelf, 'get'>
  transcripts: Pick<Transcripts, 'hearingOf'>
  changedClipsOf?: ChangedClips
}

/** The finished clips in which somebody speaks of what is missed, by their titles. */
export function clipsAbout(
  { latest, results }: Wish,
  { userId, conversationId }: StoredConversation,
  brief: Brief,
  { media, transcripts, changedClipsOf }: Collaborators,
): string {
  const topic = topicNamed(latest?.missed?.topic ?? '')
  const isSaidIn = ({ mediaId, ...part }: Taken): boolean => {
    const source = media.get(mediaId)
    const hearing = source && transcripts.hearingOf(source)
    return hearing?.kind === 'heard' && isMentioned(wordsWithin(hearing.words, part), topic)
  }
  const titles = (results?.projectIds ?? []).flatMap((projectId, at) => {
    const clips = [{ projectId, becomes: 'changed' as const }]
    const shown = changedClipsOf?.(userId, conversationId, { ...brief, clips })
    const isAbout = shown?.clips.some(({ parts }) => parts.some(isSaidIn))
    return isAbout ? `“${results!.titles[at]}”` : []
  })
  return new Intl.ListFormat('en').format(titles)
}
