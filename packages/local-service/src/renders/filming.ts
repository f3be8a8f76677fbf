import { readFile } from 'node:fs/promises'

import { STILL_OUTPUT } from '../drawing/footage.ts'
import type { MediaTools } from '../media/media-tools.ts'
import type { ProjectShelf } from '../projects/project-shelf.ts'
import { parseJson } from '../server/request.ts'
import { MEDIA_BUCKET, type Storage } from '../storage/storage.ts'
import type { Renderer } from './renderer.ts'
import type { StoredRender } from './stored-render.ts'

/**
 * Takes a saved revision at once, since its project may be gone when the render's turn comes. The
 * answer makes the video, and a picture of it.
 */
export type Filming = (render: StoredRender) => Film

export type Film = (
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

  const readSaved = async (render: StoredRender): Promise<unknown> => {
    const project = projects.find(render.userId, render.projectId)
    const object = storage.get(projects.documentPathOf(project, render.revision))
    return object && parseJson(await readFile(storage.fileOf(object), 'utf8'))
  }

  return (render) => {
    const { id, userId, fps: frameRate } = render
    const folder = `${MEDIA_BUCKET}/renders/${userId}/${id}`
    const [video, poster] = [`${folder}/video.mp4`, `${folder}/poster.jpg`]
    const reading = readSaved(render)
    // Its failure is the render's, which comes to it later.
    reading.catch(() => undefined)
    return async (onProgress) => {
      const job = { userId, frameRate, onProgress, saved: await reading }
      let seconds = 0
      await storage.create(video, 'video/mp4', async (file) => {
        seconds = await renderer({ ...job, file })
      })
      const film = storage.fileOf(storage.get(video)!)
      const opening = ['-ss', String(Math.min(POSTER_SECONDS, seconds / 2)), '-i', film]
      await storage.create(poster, 'image/jpeg', (file) =>
        tools.convert([...opening, '-vf', 'scale=-2:640', ...STILL_OUTPUT, file]),
      )
      return { video, poster, seconds }
    }
  }
}
