/**
 * Has the engine draw the tiles of the local service's presets, which are kept in git:
 * `npm run previews [-- KIND...]`, after a preset was added or changed.
 */
import { execFile } from 'node:child_process'
import { copyFile, mkdir, readdir, rm, writeFile } from 'node:fs/promises'
import { join, parse } from 'node:path'
import { promisify } from 'node:util'

import { CHROMIUM_NAMES } from '@kavrix/desktop-shell'
import { findProgram } from '@kavrix/processes'
import { type CatalogItem, catalogPageSchema } from '@kavrix/service-records'
import { type Browser, chromium, type Page } from 'playwright-core'
import { build } from 'vite'

import { drawArtwork } from '../../packages/local-service/src/artwork/artwork.ts'
import { createMediaTools } from '../../packages/local-service/src/media/media-tools.ts'
import { inWorkFolder } from '../../packages/local-service/src/media/work-folder.ts'
import { startTestService } from '../../packages/local-service/src/testing/test-service.ts'
import {
  type DrawnPreview,
  PREVIEW_FRAME_RATE,
  PREVIEW_KINDS,
  type PreviewKind,
  type PreviewOrder,
} from './preview-order.ts'

const PREVIEWS = join(import.meta.dirname, '../../packages/local-service/content/static/previews')
const ORIGIN = 'http://previews.localhost'
const PAGES_AT_ONCE = 3
/** Small enough that what the encoder does with fine grain no longer counts. */
const SEEN_FROM_AFAR = 'scale=50:-1:flags=area'
/** Of the frame that differs most: a tile drawn again has over 40, two kinds of wipe have 30. */
const LIKE_DECIBELS = 37
/**
 * With a bitrate of zero, VP9 encodes for constant quality, and crf alone sets the balance of size
 * and detail.
 */
const VIDEO_ENCODING = '-c:v libvpx-vp9 -crf 38 -b:v 0 -cpu-used 5 -pix_fmt yuv420p'.split(' ')

/** From the sample project's display to the tile, at twice the size that the panel shows. */
const TILE_FILTERS: Record<PreviewKind, string> = {
  'caption-style': 'crop=700:525,scale=320:240',
  'text-animation': 'scale=200:200',
  'animated-text': 'scale=300:300',
  effect: 'scale=220:220',
  transition: 'scale=200:200',
  'motion-background': 'scale=220:220',
}

const run = promisify(execFile)
/**
 * Nothing keeps the controller, so work with these tools is never aborted.
 */
const tools = createMediaTools(new AbortController().signal)

/**
 * The returned addresses must match the file names written here, because the page's requests are
 * answered by path from this same folder.
 */
async function drawSamples(site: string): Promise<PreviewOrder['samples']> {
  const still = { width: 540, height: 540, form: 'png' } as const
  const film = { width: 160, height: 90, form: 'mp4', seconds: 4 } as const
  await Promise.all([
    drawArtwork({ motif: 'balloons', ...still }, join(site, 'day.png'), tools),
    drawArtwork({ motif: 'cityAtNight', ...still }, join(site, 'night.png'), tools),
    drawArtwork({ motif: 'dunes', ...film }, join(site, 'film.mp4'), tools),
  ])
  return {
    day: `${ORIGIN}/day.png`,
    night: `${ORIGIN}/night.png`,
    film: `${ORIGIN}/film.mp4`,
  }
}

async function buildPage(site: string): Promise<void> {
  const input = join(import.meta.dirname, 'draw-preview.page.ts')
  // The entry gets a fixed name without a hash, since the HTML written below refers to it as
  // page.js.
  await build({
    configFile: false,
    logLevel: 'error',
    build: { outDir: site, rollupOptions: { input, output: { entryFileNames: 'page.js' } } },
  })
  await writeFile(join(site, 'index.html'), '<script type="module" src="page.js"></script>')
}

async function openPage(browser: Browser, site: string): Promise<Page> {
  const page = await browser.newPage()
  page.on('pageerror', console.error)
  // No server stands behind this origin. Each request to it is answered with the file of the same
  // path in the site folder, so /day.png reads day.png there.
  await page.route(`${ORIGIN}/**`, (route) =>
    route.fulfill({ path: join(site, new URL(route.request().url()).pathname) }),
  )
  await page.goto(`${ORIGIN}/index.html`, { timeout: 0 })
  return page
}

/**
 * Frames are numbered from zero without padding, which is what the pattern %d.png reads back in
 * order. The still is one of these same frames, picked by its index. A preview of one frame gets
 * no video.
 */
const keep = ({ kind, item }: PreviewOrder, { frames, stillIndex }: DrawnPreview) =>
  inWorkFolder(async (folder) => {
    await Promise.all(frames.map((png, at) => writeFile(join(folder, `${at}.png`), png, 'base64')))
    const tile = ['-vf', `${TILE_FILTERS[kind]}:flags=lanczos`]
    const still = ['-i', `${stillIndex}.png`, ...tile, '-quality', '88']
    await replaceIfSeen(folder, kind, `${item.itemId}.webp`, still)
    if (frames.length === 1) return
    const moving = ['-framerate', String(PREVIEW_FRAME_RATE), '-i', '%d.png', ...tile]
    await replaceIfSeen(folder, kind, `${item.itemId}.webm`, [...moving, ...VIDEO_ENCODING])
  })

/** Every run draws a few shades anew. A tile that looks as before stays, so that git shows changes. */
async function replaceIfSeen(folder: string, kind: PreviewKind, name: string, drawing: string[]) {
  const drawn = join(folder, name)
  const kept = join(PREVIEWS, kind, name)
  // The conversion runs inside the work folder, so the inputs and the output are bare file names.
  // The kept tile is only touched once the new one is complete.
  await tools.convert([...drawing, name], folder)
  if (!(await looksLike(drawn, kept))) await copyFile(drawn, kept)
}

/**
 * Compares both files frame by frame after shrinking them to a width of 50. Equal files report
 * "inf", which Number would turn into NaN, so it is checked by itself. If there is no kept file
 * yet, ffmpeg fails, no number is found, and NaN > 37 is false: the tile counts as new and gets
 * copied.
 */
async function looksLike(drawn: string, kept: string): Promise<boolean> {
  const filter = `[0]${SEEN_FROM_AFAR}[a];[1]${SEEN_FROM_AFAR}[b];[a][b]psnr`
  const comparison = ['-i', drawn, '-i', kept, '-lavfi', filter, '-f', 'null', '-']
  const report = await run('ffmpeg', comparison).catch(() => undefined)
  const decibels = / min:(\S+)/.exec(report?.stderr ?? '')?.[1]
  return decibels === 'inf' || Number(decibels) > LIKE_DECIBELS
}

/**
 * The still and the video of a preset share its id as their base name, so both go when the id is
 * no longer in the catalog.
 */
async function dropAllBut(items: readonly CatalogItem[], kind: PreviewKind): Promise<void> {
  const ids = new Set(items.map(({ itemId }) => itemId))
  for (const name of await readdir(join(PREVIEWS, kind))) {
    if (!ids.has(parse(name).name)) await rm(join(PREVIEWS, kind, name))
  }
}

/**
 * Gathers the orders of all kinds first, then lets several pages work through them. The browser is
 * declared after the service and so is closed before it, which keeps the service up for as long as
 * pages may ask it for files.
 */
async function drawPreviews(kinds: PreviewKind[], site: string): Promise<void> {
  await buildPage(site)
  const samples = await drawSamples(site)
  await using service = await startTestService()
  const client = await service.signIn()
  const orders: PreviewOrder[] = []
  for (const kind of kinds) {
    await mkdir(join(PREVIEWS, kind), { recursive: true })
    const { items } = await client.ask(catalogPageSchema, 'GET', `catalog/${kind}`)
    await dropAllBut(items, kind)
    orders.push(...items.map((item) => ({ kind, item, samples, service: service.address })))
  }

  await using browser = await chromium.launch({
    executablePath: findProgram(...CHROMIUM_NAMES),
    // The service answers only the application's own origin.
    args: ['--use-angle=swiftshader', '--enable-unsafe-swiftshader', '--disable-web-security'],
  })
  // All workers take from one queue. Taking an order happens without a pause, so no two pages get
  // the same one, and a slow preset holds up only its own page. A failure is logged and sets the
  // exit code, while the worker goes on with the next order.
  const work = async (): Promise<void> => {
    const page = await openPage(browser, site)
    for (let order = orders.shift(); order; order = orders.shift()) {
      try {
        // The service draws some files when they are first read, which the engine would not wait for.
        if (order.item.variant.fileUrl) await (await fetch(order.item.variant.fileUrl)).bytes()
        // The order travels as JSON inside an expression that calls the page's global function, so
        // it must hold plain data only. Playwright waits for the promise and hands back its
        // result.
        await keep(
          order,
          await page.evaluate<DrawnPreview>(`drawPreview(${JSON.stringify(order)})`),
        )
      } catch (error) {
        console.error(`No preview of the ${order.kind} "${order.item.name}":`, String(error))
        process.exitCode = 1
      }
    }
  }
  await Promise.all(Array.from({ length: PAGES_AT_ONCE }, work))
}

const asked = process.argv.slice(2)
/**
 * No arguments means every kind. A name that is not a kind matches nothing and leaves fewer kinds
 * than were asked for: "effect foo" gives one for two, and the run stops before anything is drawn.
 * A kind named twice stops it as well.
 */
const kinds = PREVIEW_KINDS.filter((kind) => asked.length === 0 || asked.includes(kind))
if (kinds.length < asked.length) throw new Error(`The kinds are ${PREVIEW_KINDS.join(', ')}`)
await inWorkFolder((site) => drawPreviews(kinds, site))
