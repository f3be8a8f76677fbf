import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import type { Domain, Publication, Session, User } from '../../foundation/api/index.ts'
import { calendarQueryKey } from '../../foundation/live-events/index.ts'
import { SessionProvider } from '../../foundation/session/index.ts'
import { SidebarProvider } from '../../shell/sidebar-state/index.ts'
import { mountScreen } from '../../testing/mount-screen.tsx'
import { CalendarPage } from './index.ts'

const postAt = (title: string, ...time: [number, number, number, number, number]) =>
  ({
    id: title,
    title,
    status: 'PENDING',
    platform: 'TIKTOK',
    scheduleAt: new Date(...time).toISOString(),
  }) as Publication

const POSTS = [
  postAt('First minutes', 2031, 0, 1, 0, 5),
  postAt('Last minutes', 2030, 11, 31, 23, 55),
  postAt('Month before', 2030, 10, 30, 23, 55),
  ...['One', 'Two', 'Three'].map((title) => postAt(title, 2030, 11, 10, 9, 0)),
  ...['Four', 'Five', 'Six', 'Seven'].map((title) => postAt(title, 2030, 11, 11, 9, 0)),
]

/** The service gives more than the asked days, as it counts them in another time zone. */
async function openCalendar(width: number, query = '', height = 900) {
  await page.viewport(width, height)
  let posts = POSTS
  let areDetailsKnown = Promise.resolve()
  const calendar = {
    getPublications: async () => posts,
    getPublication: async (id: string) => {
      await areDetailsKnown
      return {
        ...POSTS.find((post) => post.id === id),
        ...(!posts.some((post) => post.id === id) && { status: 'CANCELLED' }),
        videoUrl: 'blob:gone',
      }
    },
    deletePublication: async (id: string) => {
      posts = posts.filter((post) => post.id !== id)
    },
  }
  const { client, router } = mountScreen(
    <SessionProvider initialSession={{ accessToken: 'token' } as Session} initialUser={{} as User}>
      <SidebarProvider>
        <CalendarPage />
      </SidebarProvider>
    </SessionProvider>,
    { getCalendarContext: () => calendar } as unknown as Domain,
    { address: `/calendar?from=2030-12${query}` },
  )
  const cancelElsewhere = async (id: string) => {
    await calendar.deletePublication(id)
    await client.invalidateQueries({ queryKey: calendarQueryKey })
  }
  /** Only the list tells of it. */
  const publish = async (id: string) => {
    posts = posts.map((post) => (post.id === id ? { ...post, status: 'SUCCEEDED' } : post))
    areDetailsKnown = new Promise(() => {})
    await client.invalidateQueries({ queryKey: calendarQueryKey })
  }
  return { cancelElsewhere, publish, router }
}

const day = (name: string) => page.getByRole('button', { name, exact: true })
const chipsOf = (name: string) =>
  [...day(name).element().parentElement!.querySelectorAll('button[title], [aria-haspopup]')].map(
    ({ textContent }) => textContent,
  )

test('each post stands once, on its own day, also at the edges of a month and a year', async () => {
  await openCalendar(1200)
  await expect.element(page.getByText(/Last minutes/)).toBeVisible()
  const edges = () => ({
    last: chipsOf('Dec 31, 2030'),
    first: chipsOf('Jan 1, 2031'),
    posts: page.getByText(/minutes|Month before/).elements().length,
  })
  const shown = {
    last: ['23:55 TikTok · Last minutes, Scheduled'],
    first: ['00:05 TikTok · First minutes, Scheduled'],
  }
  // December begins on a Sunday, beside the end of November.
  expect(edges()).toEqual({ ...shown, posts: 3 })
  await page.getByRole('button', { name: 'Next month' }).click()
  await expect.element(page.getByRole('heading', { name: 'January 2031' })).toBeVisible()
  expect(edges()).toEqual({ ...shown, posts: 2 })
})

test('each press of an arrow counts, however fast they come', async () => {
  const { router } = await openCalendar(1200)
  const next = page.getByRole('button', { name: 'Next month' }).element() as HTMLElement
  for (let press = 0; press < 5; press += 1) {
    next.click()
    await Promise.resolve()
  }
  await expect.poll(() => router.state.location.search).toBe('?from=2031-05')
  await expect.element(page.getByRole('heading', { name: 'May 2031' })).toBeVisible()
  await router.navigate('?from=2030-12')
  await expect.element(page.getByRole('heading', { name: 'December 2030' })).toBeVisible()
})

test('a full day shows two posts and leads to the others', async () => {
  await openCalendar(1200)
  await expect.element(page.getByText(/Four/)).toBeVisible()
  expect(chipsOf('Dec 10, 2030')).toHaveLength(3)
  expect(chipsOf('Dec 11, 2030').at(-1)).toBe('+2 more')
  await page.getByText('+2 more').click()
  await page.getByRole('button', { name: /Seven/ }).click()
  await expect.element(page.getByRole('dialog').getByText('Seven')).toBeVisible()
})

test('in the smallest window all posts of a long month stay in their week', async () => {
  await openCalendar(1024, '', 680)
  await expect.element(page.getByText(/Four/)).toBeVisible()
  for (const name of ['Dec 10, 2030', 'Dec 11, 2030']) {
    const cell = day(name).element().parentElement!
    const posts = [...cell.querySelectorAll('button')].filter((one) => one !== day(name).element())
    expect(posts).toHaveLength(3)
    const ends = posts.map((post) => post.getBoundingClientRect().bottom)
    expect(Math.max(...ends)).toBeLessThanOrEqual(cell.getBoundingClientRect().bottom)
  }
})

test('the keyboard goes on at a post that a link has opened', async () => {
  await openCalendar(1200, '&publication=Last%20minutes')
  await expect.element(page.getByRole('button', { name: 'Cancel schedule' })).toBeVisible()
  await userEvent.keyboard('{Escape}')
  await expect.element(page.getByRole('button', { name: /Last minutes/ })).toHaveFocus()
})

test('open details tell of a post that is cancelled elsewhere', async () => {
  const { cancelElsewhere } = await openCalendar(1200, '&publication=One')
  const details = page.getByRole('dialog')
  await expect.element(details.getByText('Scheduled', { exact: true })).toBeVisible()
  await cancelElsewhere('One')
  await expect.element(details.getByText('Cancelled')).toBeVisible()
  expect(details.getByRole('button', { name: 'Cancel schedule' }).query()).toBeNull()
})

test('details that are opened again say what the calendar says by then', async () => {
  const { publish } = await openCalendar(1200, '&publication=One')
  const details = page.getByRole('dialog')
  await expect.element(details.getByRole('button', { name: 'Cancel schedule' })).toBeVisible()
  await userEvent.keyboard('{Escape}')
  await expect.element(details).not.toBeInTheDocument()
  await publish('One')
  await page.getByRole('button', { name: /One.*Published/ }).click()
  await expect.element(details.getByText('Published')).toBeVisible()
  expect(details.getByRole('button', { name: 'Cancel schedule' }).query()).toBeNull()
})

test('a phone marks the days with posts, and lists those of the chosen one', async () => {
  await openCalendar(390)
  const titles = () =>
    page
      .getByRole('article')
      .elements()
      .map((article) => article.textContent.replace(/Scheduled.*/, ''))
  await day('Dec 11, 2030').click()
  await expect.poll(titles).toEqual(['Four', 'Five', 'Six', 'Seven'])
  await day('Jan 1, 2031').click()
  await expect.poll(titles).toEqual(['First minutes'])
  await expect.element(day('December')).toBeVisible()
})

test('a clip goes on being watched in a window that gets wider', async () => {
  await openCalendar(700)
  await day('Dec 31, 2030').click()
  await page.getByRole('button', { name: /Last minutes/ }).click()
  await page.getByRole('button', { name: 'Watch clip' }).click()
  const video = () => document.querySelector('[role=dialog] video')
  await expect.poll(video).not.toBeNull()
  const watched = video()
  await page.viewport(1200, 900)
  await expect.element(page.getByText(/TikTok · Last minutes/)).toBeInTheDocument()
  expect(video()).toBe(watched)
})

test.for([
  { width: 1200, next: 'Dec 31, 2030' },
  { width: 390, next: 'Dec 31, 2030' },
])(
  'after a cancelled post the keyboard goes on at its day, $width px wide',
  async ({ width, next }) => {
    await openCalendar(width)
    if (width < 768) await day(next).click()
    await page.getByRole('button', { name: /Last minutes/ }).click()
    for (const name of ['Cancel schedule', 'Delete']) {
      const press = page.getByRole('button', { name })
      await expect.element(press).toBeVisible()
      ;(press.element() as HTMLElement).focus()
      await userEvent.keyboard('{Enter}')
    }
    await expect.element(page.getByText(/Last minutes/)).not.toBeInTheDocument()
    await expect.element(day(next)).toHaveFocus()
  },
)
