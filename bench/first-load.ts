/**
 * What the page costs before any feature screen: the size of all that its first screen loads,
 * compressed with Brotli, and how long that screen takes beside an empty document of the same server.
 * Run with `node bench/first-load.ts`.
 */
import { mkdtemp, readdir, readFile, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { brotliCompressSync } from 'node:zlib'

import type { Browser } from 'playwright-core'

import { buildPage } from '../app/scripts/build-page.ts'
import { BRIDGE_SCRIPT, launchPageBrowser } from '../app/scripts/testing/page-browser.ts'
import { servePage } from '../app/scripts/testing/page-server.ts'

/**
 * Bytes after compression; the total is reported as a share of this, so 200,000 would be 80%.
 */
const SIZE_AIM = 250_000
const ROUNDS = 7

/**
 * Answers the median time in milliseconds from the start of navigation until the selector's first
 * match is visible.
 */
async function timeUntil(browser: Browser, url: string, selector: string): Promise<number> {
  const times: number[] = []
  for (let round = 0; round < ROUNDS; round += 1) {
    // A new context for each round starts with an empty cache, so that each visit counts as a
    // first one.
    const context = await browser.newContext()
    const page = await context.newPage()
    await page.addInitScript(BRIDGE_SCRIPT)
    const start = performance.now()
    // Going on as soon as the navigation is committed leaves the end of the timing to the
    // selector, not to the load event.
    await page.goto(url, { waitUntil: 'commit' })
    await page.locator(selector).first().waitFor()
    times.push(performance.now() - start)
    await context.close()
  }
  // Of seven sorted times, index 3 is the middle one.
  return times.sort((a, b) => a - b)[Math.floor(ROUNDS / 2)]!
}

async function loadedFiles(browser: Browser, url: string): Promise<Set<string>> {
  const page = await browser.newPage()
  const files = new Set<string>()
  // The listener is set before the navigation, or the first requests would be missed. Only paths
  // are kept, so that they can be compared with the names of built files.
  page.on('requestfinished', (request) => files.add(new URL(request.url()).pathname))
  await page.addInitScript(BRIDGE_SCRIPT)
  await page.goto(url)
  await page.getByRole('button').first().waitFor()
  await page.close()
  return files
}

const folder = await mkdtemp(join(tmpdir(), 'kavrix-bench-'))
await buildPage(folder)
// The empty page has a button too, so that both pages can be timed with the same selector.
await writeFile(join(folder, 'empty.html'), '<!doctype html><button>Empty</button>')
const server = await servePage(folder)
const browser = await launchPageBrowser()

const files = await loadedFiles(browser, `${server.origin}/sign-in`)
/**
 * Only files from the build folder that the browser really requested are counted. The document was
 * requested as /sign-in, which matches no file name, so index.html is added by hand below.
 */
const names = (await readdir(folder, { recursive: true })).filter((name) => files.has(`/${name}`))
let total = 0
for (const name of ['index.html', ...names]) {
  const size = brotliCompressSync(await readFile(join(folder, name))).length
  total += size
  console.log(`${(size / 1000).toFixed(1).padStart(8)} kB  ${name}`)
}
const share = Math.round((total / SIZE_AIM) * 100)
console.log(`${(total / 1000).toFixed(1).padStart(8)} kB  in all, ${share}% of the aim`)

const empty = await timeUntil(browser, `${server.origin}/empty.html`, 'button')
const signIn = await timeUntil(browser, `${server.origin}/sign-in`, 'button')
console.log(
  `The sign-in screen takes ${(signIn / empty).toFixed(1)} times as long as an empty page`,
)
console.log(`(${Math.round(signIn)} ms and ${Math.round(empty)} ms here)`)

// The browser goes first and the folder last, since the server still reads from it while pages are
// open.
await browser.close()
server.close()
await rm(folder, { recursive: true })
