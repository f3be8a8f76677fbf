import type { Jobs } from '../jobs.ts'
import type { Table } from '../store/record-store.ts'
import type { Filming } from './filming.ts'
import { Unrenderable } from './renderer.ts'
import type { StoredRender } from './stored-render.ts'

/** Renders are made one after the other. */
export type RenderQueue = {
  add: (render: StoredRender) => void
  /** How many renders are made before this one. */
  countBefore: (id: string) => number
  /** Completes when the render has ended, however it did. */
  ended: (id: string) => Promise<void>
}

type Collaborators = {
  renders: Table<StoredRender>
  /** Changes a render and tells its owner's pages. */
  change: (id: string, changes: Partial<StoredRender>) => void
  film: Filming
  jobs: Jobs
}

const PROGRESS_STEPS = 50

export function createRenderQueue({ renders, change, film, jobs }: Collaborators): RenderQueue {
  /** The renders that have not ended, in their order, each with its end. */
  const queue = new Map<string, Promise<void>>()

  const perform = async (render: StoredRender): Promise<void> => {
    const { id } = render
    const onProgress = (share: number): void => {
      const progress = Math.floor(share * PROGRESS_STEPS) / PROGRESS_STEPS
      if (progress > renders.get(id)!.progress!) change(id, { progress })
    }
    try {
      jobs.signal.throwIfAborted()
      change(id, { status: 'RENDERING', progress: 0 })
      const made = await film(render, onProgress)
      change(id, { status: 'READY', progress: 1, ...made })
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

  const add = (render: StoredRender): void => {
    const turn = Promise.all(queue.values()).then(() => perform(render))
    queue.set(
      render.id,
      turn.catch(() => undefined),
    )
    jobs.run('A render', () => turn)
  }

  // What the last stop of the service interrupted is made anew.
  for (const { id, status } of renders.all()) {
    if (status !== 'QUEUED' && status !== 'RENDERING') continue
    add(renders.change(id, { status: 'QUEUED', progress: null }))
  }

  return {
    add,
    countBefore: (id) => Math.max(0, [...queue.keys()].indexOf(id)),
    ended: async (id) => queue.get(id),
  }
}
