import type { Jobs } from '../../jobs.ts'
import type { HeardVideo } from '../../media/heard-video.ts'
import type { StoredMedia } from '../../media/media-record.ts'
import type { MediaShelf } from '../../media/media-shelf.ts'
import type { Transcripts } from '../../media/transcripts.ts'

type Collaborators = {
  media: Pick<MediaShelf, 'get' | 'nextChange'>
  transcripts: Pick<Transcripts, 'complete'>
  jobs: Pick<Jobs, 'signal'>
}

/** Of a film that is on its way, or can't be read, nobody knows the sound. */
type State = 'arriving' | 'here' | 'lost'

function stateOf({ status, playback, transcoding, import: brought }: StoredMedia): State {
  const isLost =
    status === 'DELETED' || transcoding?.status === 'FAILED' || brought?.status === 'FAILED'
  if (isLost) return 'lost'
  return playback === null ? 'arriving' : 'here'
}

/** Hears what is said in films, each as soon as it has arrived. */
export function createFilmHearing({ media, transcripts, jobs }: Collaborators) {
  /** It may still be prepared, which mostly takes a moment. */
  const isUploaded = (mediaId: string): boolean => media.get(mediaId)?.status === 'READY'
  const hear = async (mediaId: string): Promise<HeardVideo[]> => {
    for (;;) {
      const source = media.get(mediaId)
      const state = source ? stateOf(source) : 'lost'
      if (state === 'lost') return []
      if (state === 'here')
        return [{ source: source!, hearing: await transcripts.complete(source!) }]
      await media.nextChange(jobs.signal)
    }
  }
  return {
    areUploaded: (mediaIds: string[]): boolean => mediaIds.every(isUploaded),
    /** Those that can be heard */
    hear: async (mediaIds: string[]): Promise<HeardVideo[]> =>
      (await Promise.all(mediaIds.map(hear))).flat(),
  }
}

export type FilmHearing = ReturnType<typeof createFilmHearing>
