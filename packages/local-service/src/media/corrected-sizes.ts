import type { Jobs } from '../jobs.ts'
import type { Storage } from '../storage/storage.ts'
import type { RecordStore } from '../store/record-store.ts'
import type { MediaShelf } from './media-shelf.ts'
import type { MediaTools } from './media-tools.ts'

type Collaborators = {
  store: RecordStore
  shelf: MediaShelf
  storage: Storage
  tools: MediaTools
  jobs: Jobs
}

/** Pictures that are shown turned were once stored with the size that they have lying. */
export function correctStoredSizes({ store, shelf, storage, tools, jobs }: Collaborators): void {
  const done = store.table<{ isDone: true }>('corrections')
  if (done.get('sizes')) return
  jobs.run('Correcting sizes', async () => {
    for (const { mediaId, source, width } of shelf.all()) {
      const object = storage.get(source)
      if (!width || !object || object.drawing) continue
      const found = await tools.probe(storage.fileOf(object))
      jobs.signal.throwIfAborted()
      if (!found?.width || found.width === width) continue
      shelf.change(mediaId, { width: found.width, height: found.height })
    }
    done.put('sizes', { isDone: true })
  })
}
