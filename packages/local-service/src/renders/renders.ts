import { randomUUID } from 'node:crypto'
import { readFile } from 'node:fs/promises'

import type { UserEvents } from '../events/user-events.ts'
import type { Jobs } from '../jobs.ts'
import type { MediaTools } from '../media/media-tools.ts'
import type { ProjectShelf } from '../projects/project-shelf.ts'
import type { Addresses } from '../server/addresses.ts'
import { json, Refusal } from '../server/answer.ts'
import { isFields, numberIn } from '../server/fields.ts'
import { parseJson, readFields } from '../server/request.ts'
import { type UserRequest, type UserRoute, userRoute } from '../server/user-route.ts'
import { MEDIA_BUCKET, type Storage } from '../storage/storage.ts'
import type { RecordStore } from '../store/record-store.ts'
import { filmCommandOf } from './film-command.ts'
import { type Film, filmOf } from './film.ts'

export type StoredRender = {
  id: string
  userId: string
  projectId: string
  status: 'QUEUED' | 'RENDERING' | 'READY' | 'FAILED'
  progress: number | null
  fps: number
  revision: number
  createdAt: string
  error: { code: string; message: string } | null
  /** Path of the finished video in storage. */
  video: string | null
}

export type Renders = {
  find: (userId: string, renderId: string) => StoredRender
  routes: UserRoute[]
}

type Collaborators = {
  store: RecordStore
  storage: Storage
  events: UserEvents
  projects: ProjectShelf
  tools: MediaTools
  jobs: Jobs
}

const FRAME_RATES = [30, 60]

/** Why a render can't be made; everything else that goes wrong is a fault of the service. */
class Unrenderable extends Error {
  readonly code: string

  constructor(code: string, message: string) {
    super(message)
    this.code = code
  }
}

export function createRenders(collaborators: Collaborators, now: () => number): Renders {
  const { store, storage, events, projects, tools, jobs } = collaborators
  const renders = store.table<StoredRender>('renders')

  const answerOf = (render: StoredRender, addresses: Addresses) => {
    const { userId: _owner, projectId: _project, video, ...shared } = render
    const url = video && storage.signedUrlOf(addresses, video).url
    return { ...shared, queuePosition: null, videoUrl: url, downloadUrl: url }
  }

  events.describe('render.updated', (renderId, addresses) => {
    const render = renders.get(renderId)
    return render && answerOf(render, addresses)
  })

  const change = (id: string, changes: Partial<StoredRender>): void => {
    const { userId } = renders.change(id, changes)
    events.publish(userId, 'render.updated', id)
  }

  const readFilm = async ({ userId, projectId, revision }: StoredRender): Promise<Film> => {
    const path = projects.documentPathOf(projects.find(userId, projectId), revision)
    const object = storage.get(path)
    const document = object && parseJson(await readFile(storage.fileOf(object), 'utf8'))
    const film = filmOf(isFields(document) ? document : {})
    if (film.cuts.length > 0) return film
    throw new Unrenderable('EMPTY_TIMELINE', 'The main row holds no video')
  }

  /** Only what the user owns is ever read, whatever a document names. */
  const filesOf = ({ cuts, sources }: Film, userId: string): Promise<string[]> =>
    Promise.all(
      cuts.map(async ({ assetId }) => {
        const path = objectPathOf(sources.get(assetId) ?? '')
        const object = path.split('/')[2] === userId ? await storage.ready(path) : undefined
        if (object) return storage.fileOf(object)
        throw new Unrenderable('MEDIA_MISSING', `${assetId} was never uploaded`)
      }),
    )

  const perform = async (render: StoredRender): Promise<void> => {
    const { id, userId, fps } = render
    const video = `${MEDIA_BUCKET}/renders/${userId}/${id}/video.mp4`
    try {
      await jobs.pause(1)
      change(id, { status: 'RENDERING', progress: 0 })
      const film = await readFilm(render)
      const command = filmCommandOf(film, fps, await filesOf(film, userId))
      await storage.create(video, 'video/mp4', (file) => tools.convert([...command, file]))
      change(id, { status: 'READY', progress: 1, video })
    } catch (error) {
      if (jobs.signal.aborted) return
      const code = error instanceof Unrenderable ? error.code : 'RENDER_FAILED'
      change(id, { status: 'FAILED', error: { code, message: (error as Error).message } })
      if (!(error instanceof Unrenderable)) throw error
    }
  }

  const begin = (render: StoredRender): void => jobs.run('A render', () => perform(render))
  for (const render of renders.all()) {
    if (render.status === 'QUEUED' || render.status === 'RENDERING') begin(render)
  }

  const request = async (request: UserRequest) => {
    const { userId, projectId } = projects.find(request.userId, request.params.projectId!)
    const fields = await readFields(request)
    const [revision, fps] = [numberIn(fields, 'revision'), numberIn(fields, 'fps')]
    if (!FRAME_RATES.includes(fps)) throw new Refusal(400, 'InvalidRenderException')
    const same = renders
      .all()
      .find(
        (render) =>
          render.projectId === projectId &&
          render.revision === revision &&
          render.fps === fps &&
          render.status !== 'FAILED',
      )
    if (same) return json(answerOf(same, request.addresses))
    const id = randomUUID()
    const createdAt = new Date(now()).toISOString()
    const facts = { id, userId, projectId, revision, fps, createdAt }
    const state = { status: 'QUEUED', progress: null, error: null, video: null } as const
    const render = renders.put(id, { ...facts, ...state })
    begin(render)
    return json(answerOf(render, request.addresses), 201)
  }

  const find = (userId: string, renderId: string): StoredRender => {
    const render = renders.get(renderId)
    if (render?.userId === userId) return render
    throw new Refusal(404, 'RenderNotFoundException')
  }

  return {
    find,
    routes: [
      userRoute('POST', 'projects/:projectId/renders', request),
      userRoute('GET', 'projects/:projectId/renders/:renderId', ({ userId, params, addresses }) =>
        json(answerOf(find(userId, params.renderId!), addresses)),
      ),
    ],
  }
}

/** The storage path that a media address of a document names. */
const objectPathOf = (address: string): string =>
  address.replace(/^gs:\/\/|^https?:\/\/[^/]+\//, '').replace(/\?.*$/, '')
