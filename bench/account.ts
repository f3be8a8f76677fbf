/**
 * Whether the pages around the work stay quick in the running application: opening the settings,
 * Home with its glow, and pointing at a demo clip. Run with `node bench/account.ts [ROUNDS]`.
 */
import { openKavrix } from '../e2e/open-kavrix.ts'
import { medianOf, report } from './report.ts'

/**
 * Without an argument, nine rounds count.
 */
const ROUNDS = Number(process.argv[2] ?? 9)
const GLOW_ENTERS_MS = 2000
const SETTLES_MS = 400

await using kavrix = await openKavrix()
await kavrix.signIn('koala@kavrix.test')
const { page } = kavrix
page.setDefaultTimeout(120_000)
const session = await page.context().newCDPSession(page)
// Counts the time that the thread really worked, not the time that went by, so waiting does not
// add to TaskDuration.
await session.send('Performance.enable', { timeDomain: 'threadTicks' })

type Measure = () => Promise<number>

/** Takes turns, after a round that loads what is needed, so that both meet the same machine. */
async function compare(what: string, aim: number, measure: Measure, baseline: Measure) {
  const rounds: number[][] = []
  // Runs one round more than asked for: with 9 there are 10 pairs, and `slice(1)` below leaves out
  // the first.
  for (let round = 0; round <= ROUNDS; round++) rounds.push([await measure(), await baseline()])
  const middleOf = (side: number) => medianOf(rounds.slice(1).map((times) => times[side]!))
  report(`ms for ${what}`, aim, middleOf(0), middleOf(1))
}

/** From an event of this type to the end of the frame that shows `isShown`. */
async function timeToPaint(type: string, act: () => Promise<unknown>, isShown = 'true') {
  await page.waitForTimeout(SETTLES_MS)
  // The listener has to be in place before `act` runs, or the event would be missed. `void` keeps
  // `evaluate` from waiting for the promise, which can only settle after `act`. The event's
  // timestamp and `performance.now()` share one clock, so their difference is the time passed.
  await page.evaluate(`void (window.painted = new Promise((resolve) => {
    addEventListener('${type}', ({ timeStamp }) => requestAnimationFrame(function look() {
      if (!(${isShown})) return requestAnimationFrame(look)
      scheduler.postTask(() => resolve(performance.now() - timeStamp), { priority: 'user-blocking' })
    }), { once: true, capture: true })
  }))`)
  await act()
  return page.evaluate<number>('window.painted')
}

/**
 * The time is taken before the dialog is closed again. Waiting until it is gone matters, because a
 * dialog left over would satisfy `isShown` at once in the next measurement.
 */
async function timeToDialog(opener: ReturnType<typeof page.locator>): Promise<number> {
  const isShown = `document.querySelector('[role=dialog]')`
  const time = await timeToPaint('click', () => opener.click(), isShown)
  await page.waitForTimeout(SETTLES_MS)
  await page.keyboard.press('Escape')
  await page.getByRole('dialog').waitFor({ state: 'detached' })
  return time
}

async function measureSettings(): Promise<void> {
  await compare(
    'opening the settings, against the search',
    1.5,
    async () => {
      // Opening the menu is not part of the time: the click listener is added only after this
      // click.
      await page.getByRole('button', { name: 'koala' }).click()
      return timeToDialog(page.getByRole('menuitem', { name: 'Settings' }))
    },
    () => timeToDialog(page.getByRole('button', { name: 'Search' }).first()),
  )
}

async function measureGlow(): Promise<void> {
  const style = await page.addStyleTag({ content: '.horizon-box { display: none }' })
  // The sheet hides the glow, so the glow shows when the sheet is disabled; that is why `isShown`
  // is passed on as `disabled`.
  const showGlow = (isShown: boolean) =>
    style.evaluate((sheet, disabled) => void Object.assign(sheet, { disabled }), isShown)
  const workedMs = async () => {
    const { metrics } = await session.send('Performance.getMetrics')
    // TaskDuration is a running total in seconds, so callers take the difference of two readings,
    // here in milliseconds.
    return metrics.find(({ name }) => name === 'TaskDuration')!.value * 1000
  }
  const enterHome = async (hasGlow: boolean) => {
    await page.locator('a[href="/calendar"]').first().click()
    // Home has to be gone before the glow is switched, so that going back makes it enter anew.
    await page.locator('.horizon-box').first().waitFor({ state: 'detached' })
    await showGlow(hasGlow)
    await page.waitForTimeout(SETTLES_MS)
    const before = await workedMs()
    await page.evaluate('history.back()')
    // Both sides are watched for the same fixed time, so their work can be compared.
    await page.waitForTimeout(GLOW_ENTERS_MS)
    return (await workedMs()) - before
  }
  await compare(
    'work on the main thread while Home enters, against no glow',
    1.3,
    () => enterHome(true),
    () => enterHome(false),
  )

  const pressKey = async (hasGlow: boolean) => {
    await showGlow(hasGlow)
    // A glow that is shown again first gets its time to enter, so that the key press meets it at
    // rest.
    await page.waitForTimeout(hasGlow ? GLOW_ENTERS_MS : 0)
    return timeToPaint('keydown', () => page.keyboard.press('a'))
  }
  // Puts the focus into the text box, where the measured key presses then land.
  await page.getByRole('textbox', { name: 'What you want to do with your video' }).click()
  await compare(
    'a key press on Home, against no glow',
    1.3,
    () => pressKey(true),
    () => pressKey(false),
  )
  // Clears what the rounds have typed: with 9 rounds asked for, 10 pairs leave 20 letters.
  await page.keyboard.press('Control+a')
  await page.keyboard.press('Delete')
}

/** Both videos begin with nothing loaded, and no other plays. */
async function timeToMoving(isPlain: boolean): Promise<number> {
  // Takes the pointer off the clips, so that moving it onto one later counts as entering it.
  await page.getByRole('link', { name: 'Podcast clips' }).hover()
  await page.locator('main video').first().dispatchEvent('click')
  // The plain video is a clone laid exactly over the third clip, so the same pointer move hits
  // either one. The clock starts at `pointerover`. A frame at media time 0 is still the opening
  // picture, so the look goes on until a later frame is presented. The clone is removed
  // afterwards, or it would cover the clip in the next round.
  await page.evaluate(`void (window.moved = new Promise((resolve) => {
    const clips = document.querySelectorAll('main video')
    clips[0].pause()
    clips[2].load()
    const video = ${isPlain} ? clips[2].cloneNode() : clips[2]
    if (${isPlain}) {
      Object.assign(video, { muted: true, className: '', onpointerenter: () => video.play() })
      const { x, y, width, height } = clips[2].getBoundingClientRect()
      video.style = \`position: fixed; z-index: 99; inset: \${y}px \${x}px; width: \${width}px; height: \${height}px\`
      document.body.append(video)
    }
    video.addEventListener('pointerover', ({ timeStamp }) => {
      video.requestVideoFrameCallback(function look(now, { mediaTime }) {
        if (mediaTime === 0) return video.requestVideoFrameCallback(look)
        resolve(now - timeStamp)
        video.pause()
        if (${isPlain}) video.remove()
      })
    }, { once: true })
  }))`)
  await page.waitForTimeout(SETTLES_MS)
  const { x, y } = (await page.locator('main video').nth(2).boundingBox())!
  // A point inside the third clip, counted from its upper left corner.
  await page.mouse.move(x + 50, y + 100)
  return page.evaluate<number>('window.moved')
}

async function measureDemo(): Promise<void> {
  await page.getByRole('link', { name: 'Podcast clips' }).click()
  await compare(
    'pointing at a demo clip until it moves, against a plain video',
    1.3,
    () => timeToMoving(false),
    () => timeToMoving(true),
  )
}

// All three use the same page, so each has to end before the next begins.
await measureSettings()
await measureGlow()
await measureDemo()
