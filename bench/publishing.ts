/**
 * Whether the publishing screens stay quick in the running application: typing during a render,
 * pasting a very long description, and changing between busy months. Run with
 * `node bench/publishing.ts`.
 */
import type { ProjectRender, ProjectsPage } from '@kavrix/service-records'

import { openKavrix } from '../e2e/open-kavrix.ts'
import { readerOf } from '../e2e/service-reader.ts'
import { medianOf, report } from './report.ts'

const ROUNDS = 15

await using kavrix = await openKavrix()
await kavrix.signIn('koala@kavrix.test')
const { page } = kavrix
page.setDefaultTimeout(120_000)
const read = await readerOf(page)
/**
 * The path is resolved against the address of the current page, so the page must already be in the
 * application.
 */
const open = (path: string) => page.goto(new URL(path, page.url()).href)

/** The middle time from an event of this type to the end of the frame that shows `isShown`. */
async function timeToPaint(type: string, act: () => Promise<unknown>, isShown = 'true') {
  const times: number[] = []
  for (let round = 0; round < ROUNDS; round++) {
    // The listener has to be in place before the act. The void keeps evaluate from waiting for the
    // promise, which would otherwise hang on an event not yet sent. The heading is read here too,
    // so that isShown can compare it with the later one. Inside the frame callback a task is
    // posted, which gets its turn after that frame is drawn.
    await page.evaluate(`void (window.painted = new Promise((resolve) => {
      const before = document.querySelector('main h2')?.textContent
      addEventListener('${type}', ({ timeStamp }) => requestAnimationFrame(function look() {
        if (!(${isShown})) return requestAnimationFrame(look)
        scheduler.postTask(() => resolve(performance.now() - timeStamp), { priority: 'user-blocking' })
      }), { once: true, capture: true })
    }))`)
    await act()
    // This evaluate does wait for the promise, and gives the milliseconds from the event's own
    // time stamp.
    times.push(await page.evaluate<number>('window.painted'))
    await page.waitForTimeout(100)
  }
  return medianOf(times)
}

async function measureForm(): Promise<void> {
  const { projects } = await read<ProjectsPage>('projects?limit=100')
  const clip = projects.find(({ title }) => title === 'Cut the first ten minutes')!
  await open(`/collection/${clip.collectionId}?clip=${clip.projectId}`)
  await page.getByRole('button', { name: 'Share' }).click()
  await page.getByRole('button', { name: /Publish to YouTube/ }).click()
  await page.getByRole('textbox', { name: 'Description' }).click()
  await page.waitForTimeout(3000)

  // The field is emptied before each paste, so that text does not pile up over the rounds. The
  // repeated piece has five characters, hence 5,000 become 1,000 repeats. Clearing and filling the
  // clipboard cost no measured time, as the clock starts with the paste event.
  const paste = (length: number) =>
    timeToPaint('paste', async () => {
      await page.keyboard.press('Control+a')
      await page.keyboard.press('Delete')
      await page.evaluate(`navigator.clipboard.writeText('word '.repeat(${length / 5}))`)
      await page.keyboard.press('Control+v')
    })
  report(
    'ms for pasting 100,000 characters, against 5,000',
    3,
    await paste(100_000),
    await paste(5000),
  )

  // The pasted text goes first, so that key presses are timed in a short text. The time at rest is
  // taken before the render is asked for.
  await page.getByRole('textbox', { name: 'Description' }).fill('')
  const type = () => timeToPaint('keydown', () => page.keyboard.press('a'))
  const idle = await type()
  const renders = `projects/${clip.projectId}/renders`
  const body = { revision: clip.headRevision, fps: 60 }
  const { id } = await read<ProjectRender>(renders, { method: 'POST', body })
  const render = () => read<ProjectRender>(`${renders}/${id}`)
  // Until there is progress, the render may not have begun to load the machine.
  while (!(await render()).progress) await page.waitForTimeout(200)
  const busy = await type()
  // Checked after the key presses: had the render ended among them, some would have been timed at
  // rest.
  if ((await render()).status !== 'RENDERING') throw new Error('The render ended too early')
  report('ms for a key press during a render, against one at rest', 2, busy, idle)
}

async function monthChangeWith(count: number): Promise<number> {
  // Takes away the route of the call before, which would answer with its own count.
  await page.unrouteAll()
  await page.route(/socials\/publications\?/, (route) => {
    // The start of the asked range goes into ids and dates, so each month gets posts of its own.
    // They spread from day 1.5 over 27 days: three posts fall 1.5, 10.5 and 19.5 days after the
    // start.
    const from = Date.parse(new URL(route.request().url()).searchParams.get('from')!)
    const schedulePublications = Array.from({ length: count }, (_, index) => ({
      id: `${from}-${index}`,
      title: `Post ${index}`,
      status: 'PENDING',
      platform: 'TIKTOK',
      scheduleAt: new Date(from + (1.5 + (index / count) * 27) * 86_400_000).toISOString(),
    }))
    // The answer must name the exact origin, since browsers refuse a wildcard for requests with
    // credentials.
    const headers = {
      'access-control-allow-origin': new URL(page.url()).origin,
      'access-control-allow-credentials': 'true',
    }
    return route.fulfill({ headers, json: { schedulePublications } })
  })
  await open('/calendar')
  await page.getByText('TikTok · Post 0').first().waitFor()
  await page.getByRole('button', { name: 'Next month' }).focus()
  // Runs inside the script of timeToPaint and uses its variable before, so the two names must stay
  // the same.
  const hasChanged = `document.querySelector('main h2').textContent !== before`
  return timeToPaint('keydown', () => page.keyboard.press('Enter'), hasChanged)
}

report(
  'ms for changing month with 300 posts, against 3',
  2,
  await monthChangeWith(300),
  await monthChangeWith(3),
)
await measureForm()
