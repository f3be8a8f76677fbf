/** Sends what came of the messages of one file to the process that has started this one. */
import { mkdtemp, readFile, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

import { openAreas } from '../../packages/local-service/src/areas.ts'
import { type JudgedMessage, judgeScene } from './judge-scene.ts'
import { scenesIn } from './notation.ts'

const scenes = scenesIn(await readFile(process.argv[2]!, 'utf8'))
const dataFolder = await mkdtemp(join(tmpdir(), 'kavrix-messages-'))
const service = { dataFolder, speed: 0, hasControl: false, now: Date.now, log: console.error }
const areas = await openAreas(service)
try {
  const judged: JudgedMessage[] = []
  for (const scene of scenes) judged.push(...(await judgeScene(scene, areas)))
  process.send!(judged)
} finally {
  await areas.jobs.stop()
  await areas.store.flush()
  await rm(dataFolder, { recursive: true, force: true, maxRetries: 10 })
}
