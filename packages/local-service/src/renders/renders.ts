import { randomUUID } from 'node:crypto'
import { readFile } from 'node:fs/promises'

import {
  compositionDurationTicks,
  type EditorDocument,
  readEditorDocument,
  TICKS_PER_SECOND,
} from '@kavrix/editor-document'

import { STILL_OUTPUT } from '../drawing/footage.ts'
import type { UserEvents } from '../events/user-events.ts'
import type { Jobs } from '../jobs.ts'
import type { MediaTools } from '../media/media-tools.ts'
import type { ProjectShelf } from '../projects/project-shelf.ts'
import type { Addresses } from '../server/addresses.ts'
import { json, Refusal } from '../server/answer.ts'
import { numberIn } from '../server/fields.ts'
import { parseJson, readFields } from '../server/request.ts'
import { type UserRequest, type UserRoute, userRoute } from '../server/user-route.ts'
import { MEDIA_BUCKET, type Storage } from '../storage/storage.ts'
import type { RecordStore } from '../store/record-store.ts'
import { type Renderer, Unrenderable } from './renderer.ts'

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
  /** Path of a picture from its opening. */
  poster?: string
  seconds?: number
}

export type Renders = {
  find: (userId: string, renderId: string) => StoredRender
  /** The video of a project as it is now, once it is rendered; null when it cannot be. */
  videoOf: (userId: string, projectId: string) => Promise<string | null>
  routes: UserRoute[]
}

type Collaborators = {
  store: RecordStore
  storage: Storage
  events: UserEvents
  projects: ProjectShelf
  renderer: Renderer
  tools: MediaTools
  jobs: Jobs
}

type Order = Pick<StoredRender, 'userId' | 'projectId' | 'revision' | 'fps'>

const FRAME_RATES = [30, 60]
const PROGRESS_STEPS = 50
/** Late enough for titles that come in. */
const POSTER_SECONDS = 0.7

export function createRenders(collaborators: Collaborators, now: () => number): Renders {
  const { store, storage, events, projects, renderer, tools, jobs } = collaborators
  const renders = store.table<StoredRender>('renders')
  /** The renders that have not ended, in their order, each with its end. */
  const queue = new Map<string, Promise<void>>()

  const answerOf = (render: StoredRender, addresses: Addresses) => {
    const {
      userId: _owner,
      projectId: _project,
      seconds: _length,
      poster: _,
      video,
      ...shared
    } = render
    const url = video && storage.signedUrlOf(addresses, video).url
    const ahead = render.status === 'QUEUED' ? [...queue.keys()].indexOf(render.id) : 0
    return { ...shared, queuePosition: ahead > 0 ? ahead : null, videoUrl: url, downloadUrl: url }
  }

  events.describe('render.updated', (renderId, addresses) => {
    const render = renders.get(renderId)
    return render && answerOf(render, addresses)
  })

  const change = (id: string, changes: Partial<StoredRender>): void => {
    const { userId } = renders.change(id, changes)
    events.publish(userId, 'render.updated', id)
  }

  const readDocument = async (render: StoredRender): Promise<EditorDocument> => {
    const project = projects.find(render.userId, render.projectId)
    const object = storage.get(projects.documentPathOf(project, render.revision))
    const saved = object && parseJson(await readFile(storage.fileOf(object), 'utf8'))
    try {
      return readEditorDocument(saved, () => {})
    } catch (error) {
      throw new Unrenderable('INVALID_DOCUMENT', (error as Error).message)
    }
  }

  const perform = async (render: StoredRender): Promise<void> => {
    const { id, userId, fps: frameRate } = render
    const folder = `${MEDIA_BUCKET}/renders/${userId}/${id}`
    const [video, poster] = [`${folder}/video.mp4`, `${folder}/poster.jpg`]
    const onProgress = (share: number): void => {
      const progress = Math.floor(share * PROGRESS_STEPS) / PROGRESS_STEPS
      if (progress > renders.get(id)!.progress!) change(id, { progress })
    }
    try {
      jobs.signal.throwIfAborted()
      change(id, { status: 'RENDERING', progress: 0 })
      const document = await readDocument(render)
      const job = { userId, frameRate, onProgress, document }
      await storage.create(video, 'video/mp4', (file) => renderer({ ...job, file }))
      const seconds = compositionDurationTicks(document.project) / TICKS_PER_SECOND
      const film = storage.fileOf(storage.get(video)!)
      const opening = ['-ss', String(Math.min(POSTER_SECONDS, seconds / 2)), '-i', film]
      await storage.create(poster, 'image/jpeg', (file) =>
        tools.convert([...opening, '-vf', 'scale=-2:640', ...STILL_OUTPUT, file]),
      )
      change(id, { status: 'READY', progress: 1, video, poster, seconds })
    } catch (error) {
      if (jobs.signal.aborted) return
      const code = error instanceof Unrenderable ? error.code : 'RENDER_FAILED'
      change(id, { status: 'FAILED', error: { code, message: (error as Error).message } })
      if (!(error instanceof Unrenderable)) throw error
    } finally {
      queue.delete(id)
      for (const waiting of [...queue.keys()].slice(1)) change(waiting, {})
    }
  }

  const enqueue = (render: StoredRender): void => {
    const turn = Promise.all(queue.values()).then(() => perform(render))
    queue.set(
      render.id,
      turn.catch(() => undefined),
    )
    jobs.run('A render', () => turn)
  }

  for (const { id, status } of renders.all()) {
    if (status !== 'QUEUED' && status !== 'RENDERING') continue
    enqueue(renders.change(id, { status: 'QUEUED', progress: null }))
  }

  const existing = ({ projectId, revision, fps }: Order): StoredRender | undefined =>
    renders
      .all()
      .find(
        (render) =>
          render.projectId === projectId &&
          render.revision === revision &&
          render.fps === fps &&
          render.status !== 'FAILED',
      )

  const begin = (order: Order): StoredRender => {
    const id = randomUUID()
    const createdAt = new Date(now()).toISOString()
    const state = { status: 'QUEUED', progress: null, error: null, video: null } as const
    const render = renders.put(id, { id, ...order, createdAt, ...state })
    enqueue(render)
    return render
  }

  const request = async (request: UserRequest) => {
    const { userId, projectId } = projects.find(request.userId, request.params.projectId!)
    const fields = await readFields(request)
    const [revision, fps] = [numberIn(fields, 'revision'), numberIn(fields, 'fps')]
    if (!FRAME_RATES.includes(fps)) throw new Refusal(400, 'InvalidRenderException')
    const order = { userId, projectId, revision, fps }
    const same = existing(order)
    return json(answerOf(same ?? begin(order), request.addresses), same ? 200 : 201)
  }

  const find = (userId: string, renderId: string): StoredRender => {
    const render = renders.get(renderId)
    if (render?.userId === userId) return render
    throw new Refusal(404, 'RenderNotFoundException')
  }

  return {
    find,
    videoOf: async (userId, projectId) => {
      const { headRevision: revision } = projects.find(userId, projectId)
      const order = { userId, projectId, revision, fps: FRAME_RATES[0]! }
      const { id } = existing(order) ?? begin(order)
      await queue.get(id)
      return renders.get(id)!.video
    },
    routes: [
      userRoute('POST', 'projects/:projectId/renders', request),
      userRoute('GET', 'projects/:projectId/renders/:renderId', ({ userId, params, addresses }) =>
        json(answerOf(find(userId, params.renderId!), addresses)),
      ),
    ],
  }
}
