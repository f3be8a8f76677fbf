/** Sends what came of the messages of one file to the process that has started this one. */
import { readFile } from 'node:fs/promises'

import { openOwnAreas } from '../../packages/local-service/src/testing/own-areas.ts'
import { type JudgedMessage, judgeScene } from './judge-scene.ts'
import { scenesIn } from './notation.ts'

const scenes = scenesIn(await readFile(process.argv[2]!, 'utf8'))
const { areas, close } = await openOwnAreas(console.error)
try {
  const judged: JudgedMessage[] = []
  for (const scene of scenes) judged.push(...(await judgeScene(scene, areas)))
  process.send!(judged)
} finally {
  await close()
}
