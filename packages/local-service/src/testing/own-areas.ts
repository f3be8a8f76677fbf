import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

import { openAreas } from '../areas.ts'
import type { Log } from '../server/web-server.ts'

export type Areas = Awaited<ReturnType<typeof openAreas>>

/** The areas of a service that has a folder of its own until it is closed */
export async function openOwnAreas(
  log: Log = () => {},
): Promise<{ areas: Areas; close: () => Promise<void> }> {
  const dataFolder = await mkdtemp(join(tmpdir(), 'kavrix-areas-'))
  const areas = await openAreas({ dataFolder, speed: 0, hasControl: false, now: Date.now, log })
  return {
    areas,
    close: async () => {
      await areas.jobs.stop()
      await areas.store.flush()
      await rm(dataFolder, { recursive: true, force: true, maxRetries: 10 })
    },
  }
}
