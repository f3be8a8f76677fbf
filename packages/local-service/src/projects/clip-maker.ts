import type { CollectionShelf, StoredCollection } from '../collections/collection-shelf.ts'
import type { StoredMedia } from '../media/media-record.ts'
import type { MediaShelf } from '../media/media-shelf.ts'
import { type MediaTools, UNTRUSTED_INPUT } from '../media/media-tools.ts'
import { spokenWordsOf } from '../media/transcripts.ts'
import { Refusal } from '../server/answer.ts'
import { MEDIA_BUCKET, type Storage } from '../storage/storage.ts'
import { type Aspect, type Cut, clipDocumentOf, DISPLAY_SIZES } from './clip-document.ts'
import type { ProjectShelf, StoredProject } from './project-shelf.ts'

export type ClipMaker = {
  /** Fills a project with a cut of a video; without a poster of its own it gets the first frame. */
  fill: (
    project: StoredProject,
    media: StoredMedia,
    cut: Cut,
    poster?: string,
  ) => Promise<StoredProject>
  /** A further clip of a collection, in the form of the clips that it holds. */
  addTo: (
    collection: StoredCollection,
    mediaId: string,
    cut: Omit<Cut, 'aspect'>,
  ) => Promise<StoredProject>
}

type Collaborators = {
  projects: ProjectShelf
  collections: CollectionShelf
  media: MediaShelf
  storage: Storage
  tools: MediaTools
}

const POSTER_HEIGHT = 960

export function createClipMaker({
  projects,
  collections,
  media: mediaShelf,
  storage,
  tools,
}: Collaborators): ClipMaker {
  const drawPoster = async (
    { userId, projectId }: StoredProject,
    media: StoredMedia,
    { startMs, aspect }: Cut,
  ): Promise<string> => {
    const source = await storage.ready(media.source)
    if (!source) throw new Error(`${media.source} is not in storage`)
    const path = `${MEDIA_BUCKET}/posters/${userId}/${projectId}/poster.jpg`
    const { width, height } = DISPLAY_SIZES[aspect]
    const size = `${Math.round((POSTER_HEIGHT * width) / height / 2) * 2}:${POSTER_HEIGHT}`
    const frame = `scale=${size}:force_original_aspect_ratio=increase,crop=${size}`
    const input = ['-ss', String(startMs / 1_000), ...UNTRUSTED_INPUT, '-i', storage.fileOf(source)]
    const output = ['-frames:v', '1', '-vf', frame, '-c:v', 'mjpeg', '-f', 'image2', '-update', '1']
    await storage.create(path, 'image/jpeg', (file) => tools.convert([...input, ...output, file]))
    return path
  }

  const fill: ClipMaker['fill'] = async (project, media, cut, givenPoster) => {
    const poster = givenPoster ?? (await drawPoster(project, media, cut))
    const { projectIds } = mediaShelf.find(media.userId, media.mediaId)
    mediaShelf.change(media.mediaId, { projectIds: [...projectIds, project.projectId] })
    const words = media.hasAudio ? spokenWordsOf(media.durationMs ?? 0) : []
    await projects.write(project, clipDocumentOf(media, cut, words))
    return projects.change(project.projectId, { poster })
  }

  const aspectOf = ({ userId, collectionId }: StoredCollection): Aspect => {
    const sibling = projects
      .allOf(userId)
      .find((project) => project.collectionId === collectionId && project.status === 'READY')
    if (!sibling) throw new Refusal(409, 'CollectionHasNoClipException')
    if (sibling.width === sibling.height) return '1:1'
    return sibling.width > sibling.height ? '16:9' : '9:16'
  }

  return {
    fill,
    addTo: async (collection, mediaId, cut) => {
      const { userId, collectionId, expectedOutputs, originRunId } = collection
      const aspect = aspectOf(collection)
      const media = mediaShelf.find(userId, mediaId)
      const project = projects.add({ userId, collectionId, originRunId, title: cut.title })
      const filled = await fill(project, media, { ...cut, aspect }).catch(
        async (error: unknown) => {
          await projects.remove(project)
          throw error
        },
      )
      collections.change(collectionId, { expectedOutputs: expectedOutputs + 1 })
      return filled
    },
  }
}
