import type { HeardVideo } from '../../media/heard-video.ts'
import type { MediaShelf } from '../../media/media-shelf.ts'
import type { Transcripts } from '../../media/transcripts.ts'
import type { Brief } from '../brief.ts'

export type Heard = { media: Pick<MediaShelf, 'get'>; transcripts: Pick<Transcripts, 'hearingOf'> }

/** None unless somebody has listened to all of them. */
export function heardVideosOf(
  brief: Pick<Brief, 'media'>,
  { media, transcripts }: Heard,
): HeardVideo[] {
  const sources = brief.media.flatMap((mediaId) => media.get(mediaId) ?? [])
  const videos = sources.flatMap((source) => {
    const hearing = transcripts.hearingOf(source)
    return hearing ? { source, hearing } : []
  })
  return videos.length === sources.length ? videos : []
}
