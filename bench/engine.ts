/**
 * What the engine costs beside the plain tools, in the same run: opening long files, decoding,
 * seeking, playing and mixing sound. Run with `node bench/engine.ts`, with names of measures to run
 * only those, and with `--full` for files of two hours instead of ten minutes.
 */
import { execFileSync, spawn } from 'node:child_process'
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { text } from 'node:stream/consumers'

import { ffmpegFixture, soundFixture, videoFixture } from '@kavrix/desktop-media/testing'
import { CHROMIUM_NAMES, machineArguments } from '@kavrix/desktop-shell'
import { findProgram } from '@kavrix/processes'
import { createServer } from 'vite'

import engine from '../packages/engine/engine/package.json' with { type: 'json' }
import { webFontsPlugin } from '../packages/local-service/src/testing/web-fonts-plugin.ts'
import { cutWithFfmpeg, type FfmpegCut } from './engine/ffmpeg-cut.ts'
import { sendFile } from './engine/send-file.ts'

const ROOT = join(import.meta.dirname, '..')
const PAGE = `<!doctype html><title>Engine</title>
<script type="module" src="/bench/engine/measures.page.ts"></script>`

const isFull = process.argv.includes('--full')
const chosen = process.argv.slice(2).filter((argument) => !argument.startsWith('--'))
const minutes = isFull ? 120 : 10

/** One minute again and again: ffmpeg copies it much faster than it would encode hours. */
const repeated = (path: string, extension: string, options: string[] = []): Promise<string> => {
  const input = ['-stream_loop', String(minutes - 1), '-i', path]
  return ffmpegFixture(extension, [...input, '-map', '0', '-c', 'copy', ...options])
}

const makeMedia = async (): Promise<Record<string, string>> => {
  const picture = { width: 1280, height: 720, keyframeInterval: 60, seconds: 60 }
  const minute = await videoFixture(picture)
  const fast = ['-deadline', 'realtime', '-cpu-used', '8', '-b:v', '1M']
  const webm = await videoFixture({ ...picture, extension: '.webm', options: fast })
  return {
    minute,
    mp4: await repeated(minute, '.mp4'),
    fragments: await repeated(minute, '.mp4', ['-movflags', 'frag_keyframe+empty_moov']),
    webm: await repeated(webm, '.webm'),
    mp3: await soundFixture({ seconds: isFull ? 3600 : 300 }),
    small: await videoFixture({ seconds: 60 }),
    vertical: await videoFixture({ width: 1080, height: 1920, seconds: 4 }),
    song: await soundFixture({ extension: '.m4a', seconds: 60, options: ['-ac', '2'] }),
  }
}

const secondsOfProbe = (path: string): number => {
  const times = Array.from({ length: 5 }, () => {
    const start = performance.now()
    execFileSync('ffprobe', ['-v', 'error', '-show_format', '-show_streams', path])
    return (performance.now() - start) / 1000
  })
  return Math.min(...times)
}

const media = await makeMedia()
const plan = {
  chosen,
  isFull,
  probeSeconds: secondsOfProbe(media.mp4!),
  urls: Object.fromEntries(Object.keys(media).map((name) => [name, `/media/${name}`])),
}
const folder = await mkdtemp(join(tmpdir(), 'kavrix-bench-'))
const { promise: finished, resolve: finish } = Promise.withResolvers<void>()

const server = await createServer({
  root: ROOT,
  configFile: false,
  cacheDir: join(folder, 'vite'),
  logLevel: 'error',
  optimizeDeps: {
    include: [...Object.keys(engine.dependencies), '@mediabunny/aac-encoder', 'react', 'zod'],
    noDiscovery: true,
  },
  server: { port: 0, host: '127.0.0.1', hmr: false, watch: null },
  plugins: [
    webFontsPlugin(),
    {
      name: 'measures',
      configureServer({ middlewares }) {
        middlewares.use('/media/', (request, response) => {
          void sendFile(media[request.url!.slice(1)]!, request, response)
        })
        middlewares.use('/plan', (_, response) => void response.end(JSON.stringify(plan)))
        middlewares.use('/report', (request, response) => {
          void text(request).then((line) => {
            console.log(line)
            response.end()
          })
        })
        middlewares.use('/ffmpeg', async (request, response) => {
          const cut = JSON.parse(await text(request)) as FfmpegCut
          await cutWithFfmpeg(media[cut.name]!, cut).catch((error: unknown) => {
            console.error(error)
            response.statusCode = 500
          })
          response.end()
        })
        middlewares.use('/finished', (_, response) => {
          response.end()
          finish()
        })
        middlewares.use('/page', (_, response) => {
          response.setHeader('Content-Type', 'text/html')
          response.end(PAGE)
        })
      },
    },
  ],
})
await server.listen()
const { port } = server.httpServer!.address() as { port: number }

// Started by itself: the network tracking of a test driver halves the speed of reads.
const chromium = spawn(
  findProgram(...CHROMIUM_NAMES)!,
  [
    '--headless=new',
    '--no-first-run',
    '--disable-background-networking',
    ...machineArguments(),
    '--autoplay-policy=no-user-gesture-required',
    '--enable-precise-memory-info',
    '--js-flags=--expose-gc',
    `--user-data-dir=${join(folder, 'profile')}`,
    `http://127.0.0.1:${port}/page`,
  ],
  { stdio: 'ignore' },
)
try {
  await finished
} finally {
  chromium.kill()
  await new Promise((resolve) => {
    chromium.once('exit', resolve)
  })
  await server.close()
  await rm(folder, { recursive: true, force: true, maxRetries: 5 })
}
