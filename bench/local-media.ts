/**
 * What local media cost: hashing, registering many files, making upload copies and streaming, each
 * against the plain tool or a limit. Run with `node bench/local-media.ts`, or with the name of one
 * measure. It needs 2 GiB of free disk.
 */
import { execFileSync, spawnSync } from 'node:child_process'
import { randomFillSync } from 'node:crypto'
import { appendFile, copyFile, mkdtemp, open, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

import { videoFixture } from '@kavrix/desktop-media/testing'

import { createMediaLibrary, hashFile } from '../app/src/main/media-library/index.ts'
import { medianOf } from './report.ts'

const MIB = 1024 * 1024

const secondsOf = async (work: () => unknown): Promise<number> => {
  const start = performance.now()
  await work()
  return (performance.now() - start) / 1000
}

/** The two take turns, so that a busy machine slows both; the fastest round of each counts. */
const compare = async (
  name: string,
  work: () => unknown,
  yardstick: () => unknown,
  { rounds = 5, prepare = () => {} }: { rounds?: number; prepare?: () => unknown } = {},
): Promise<void> => {
  let best = Infinity
  let yardstickBest = Infinity
  for (let round = 0; round < rounds; round += 1) {
    prepare()
    yardstickBest = Math.min(yardstickBest, await secondsOf(yardstick))
    prepare()
    best = Math.min(best, await secondsOf(work))
  }
  const times = `${best.toFixed(2)} s against ${yardstickBest.toFixed(2)} s`
  console.log(`${name}: ${(best / yardstickBest).toFixed(2)} (${times})`)
}

const hashLargeFile = async (folder: string): Promise<void> => {
  const path = join(folder, 'large.mp4')
  await using file = await open(path, 'w')
  const piece = randomFillSync(Buffer.alloc(64 * MIB))
  for (let index = 0; index < 32; index += 1) {
    piece[0] = index
    await file.write(piece)
  }
  const xxhsum = () => execFileSync('xxhsum', ['-H2', path], { stdio: 'pipe' })
  await compare('hashing 2 GiB in memory, relative to xxhsum', () => hashFile(path), xxhsum)

  await file.datasync()
  const leaveMemory = () =>
    execFileSync('dd', [`if=${path}`, 'iflag=nocache', 'count=0', 'status=none'])
  await compare('hashing 2 GiB from disk, relative to xxhsum', () => hashFile(path), xxhsum, {
    prepare: leaveMemory,
  })
}

/** The files are sparse: their length costs reading and hashing, but no disk. */
const registerManyFiles = async (folder: string): Promise<void> => {
  const paths: string[] = []
  for (let index = 0; index < 400; index += 1) {
    const path = join(folder, `${index}.mp4`)
    await using file = await open(path, 'w')
    await file.write(String(index))
    await file.truncate(64 * MIB)
    paths.push(path)
  }
  const { registry } = createMediaLibrary(folder)
  // As the page does when many files are dropped on it.
  const registerEach = () => Promise.all(paths.map((path) => registry.register([path])))
  const seconds = await secondsOf(registerEach)
  const peakMib = process.resourceUsage().maxRSS / 1024
  console.log(
    `registering 400 files of 64 MiB: peak of ${peakMib.toFixed(0)} MiB, ${seconds.toFixed(1)} s`,
  )
}

const makeUploadCopies = async (folder: string): Promise<void> => {
  const source = await videoFixture({ width: 1920, height: 1080, seconds: 20 })
  const { registry, uploadSources } = createMediaLibrary(folder)
  const [file] = await registry.register([source])
  const makeCopy = async (): Promise<void> => {
    const answer = await uploadSources.uploadSource(file!.hash, () => {})
    if (answer.kind !== 'copy') throw new Error(JSON.stringify(answer))
    await rm(join(folder, 'upload-copies', `${file!.hash}.mp4`))
  }
  const byHand = `-v error -y -i ${source} -map 0:V:0 -map 0:a:0? -map_metadata -1 -vf scale=1280:720
    -c:v libx264 -preset veryfast -crf 30 -pix_fmt yuv420p -c:a aac -b:a 128k
    -movflags +faststart ${join(folder, 'by-hand.mp4')}`
  const ffmpeg = () => spawnSync('ffmpeg', byHand.split(/\s+/), { stdio: 'inherit' })
  await compare('an upload copy, relative to ffmpeg by hand', makeCopy, ffmpeg, {
    rounds: 3,
  })
}

/** Browsers open six connections to a host; videos that wait for more to read keep theirs. */
const loadScriptBesideVideos = async (folder: string): Promise<void> => {
  // Loaded late, since its libraries would count as memory of the first measure.
  const { startBareApplication } = await import('../e2e/bare-application.ts')
  await using application = await startBareApplication(folder)
  const source = await videoFixture({
    width: 1920,
    height: 1080,
    seconds: 20,
    options: ['-crf', '10', '-movflags', '+faststart'],
  })
  const paths: string[] = []
  for (let index = 0; index < 8; index += 1) {
    const path = join(folder, `${index}.mp4`)
    await copyFile(source, path)
    // Players pass over what follows the last box, and each file is another one.
    await appendFile(path, String(index).repeat(8))
    paths.push(path)
  }
  const files = await createMediaLibrary(join(folder, 'user-data')).registry.register(paths)
  await application.restart()
  const loadTimes = async (): Promise<number[]> =>
    (await application.page.evaluate(`(async () => {
      const times = []
      for (let round = 0; round < 20; round += 1) {
        const start = performance.now()
        await import('/script.js?' + Math.random())
        times.push(performance.now() - start)
      }
      return times
    })()`)) as number[]
  const alone = medianOf(await loadTimes())
  await application.page.evaluate(`Promise.all(${JSON.stringify(files.map(({ hash }) => hash))}.map(
    async (hash) => {
      const video = document.createElement('video')
      video.preload = 'auto'
      video.muted = true
      video.src = (await kavrixDesktop.media.locate(hash)).url
      document.body.append(video)
      await video.play()
    },
  ))`)
  const beside = medianOf(await loadTimes())
  const times = `${beside.toFixed(1)} ms against ${alone.toFixed(1)} ms`
  console.log(`loading a script beside eight videos: ${(beside / alone).toFixed(2)} (${times})`)
}

const MEASURES: Record<string, (folder: string) => Promise<void>> = {
  // First, while the peak of memory is its own.
  register: registerManyFiles,
  hash: hashLargeFile,
  copy: makeUploadCopies,
  stream: loadScriptBesideVideos,
}

const chosen = process.argv[2]
for (const [name, measure] of Object.entries(MEASURES)) {
  if (chosen && chosen !== name) continue
  const folder = await mkdtemp(join(tmpdir(), 'kavrix-bench-'))
  try {
    await measure(folder)
  } finally {
    await rm(folder, { recursive: true })
  }
}
