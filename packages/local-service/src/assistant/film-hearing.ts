import type { Jobs } from '../jobs.ts'
import type { HeardVideo } from '../media/heard-video.ts'
import type { StoredMedia } from '../media/media-record.ts'
import type { MediaShelf } from '../media/media-shelf.ts'
import type { Transcripts } from '../media/transcripts.ts'

type Collaborators = {
  media: Pick<MediaShelf, 'get' | 'nextChange'>
  transcripts: Pick<Transcripts, 'complete'>
  jobs: Pick<Jobs, 'signal'>
}

const isArriving = ({ status, playback, transcoding }: StoredMedia): boolean =>
  status !== 'DELETED' && playback === null && transcoding?.status !== 'FAILED'

/** Hears what is said in films, each as soon as it has arrived: of one that is on its way, nobody knows its sound. */
export function createFilmHearing({ media, transcripts, jobs: { signal } }: Collaborators) {
  const arrived = async (mediaId: string): Promise<StoredMedia | undefined> => {
    for (;;) {
      const source = media.get(mediaId)
      if (!source || !isArriving(source)) return source
      await media.nextChange(signal)
    }
  }
  return async (mediaIds: string[]): Promise<HeardVideo[]> => {
    const heard = mediaIds.map(async (mediaId): Promise<HeardVideo[]> => {
      const source = await arrived(mediaId)
      return source ? [{ source, hearing: await transcripts.complete(source, signal) }] : []
    })
    return (await Promise.all(heard)).flat()
  }
}

export type FilmHearing = ReturnType<typeof createFilmHearing>
