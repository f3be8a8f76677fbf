import { readFile } from 'node:fs/promises'

import {
  compositionDurationTicks,
  type EditorDocument,
  readEditorDocument,
  TICKS_PER_SECOND,
} from '@kavrix/editor-document'

import { STILL_OUTPUT } from '../drawing/footage.ts'
import type { MediaTools } from '../media/media-tools.ts'
import type { ProjectShelf } from '../projects/project-shelf.ts'
import { parseJson } from '../server/request.ts'
import { MEDIA_BUCKET, type Storage } from '../storage/storage.ts'
import { type Renderer, Unrenderable } from './renderer.ts'
import type { StoredRender } from './stored-render.ts'

/** Makes the video of a saved revision, and a picture of it. */
export type Filming = (
  render: StoredRender,
  onProgress: (share: number) => void,
) => Promise<Required<Pick<StoredRender, 'video' | 'poster' | 'seconds'>>>

type Collaborators = {
  storage: Storage
  projects: ProjectShelf
  renderer: Renderer
  tools: MediaTools
}

/** Late enough for titles that come in. */
const POSTER_SECONDS = 0.7

export function createFilming(collaborators: Collaborators): Filming {
  const { storage, projects, renderer, tools } = collaborators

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

  return async (render, onProgress) => {
    const { id, userId, fps: frameRate } = render
    const folder = `${MEDIA_BUCKET}/renders/${userId}/${id}`
    const [video, poster] = [`${folder}/video.mp4`, `${folder}/poster.jpg`]
    const document = await readDocument(render)
    const job = { userId, frameRate, onProgress, document }
    await storage.create(video, 'video/mp4', (file) => renderer({ ...job, file }))
    const seconds = compositionDurationTicks(document.project) / TICKS_PER_SECOND
    const film = storage.fileOf(storage.get(video)!)
    const opening = ['-ss', String(Math.min(POSTER_SECONDS, seconds / 2)), '-i', film]
    await storage.create(poster, 'image/jpeg', (file) =>
      tools.convert([...opening, '-vf', 'scale=-2:640', ...STILL_OUTPUT, file]),
    )
    return { video, poster, seconds }
  }
}
