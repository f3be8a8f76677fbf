/*
 * Tests the sidebar's holds and the timing of its peek through the real providers. Probe copies
 * the context values into module variables, so the tests call the functions directly and poll for
 * the state that follows. Time is faked after mounting, and each test moves it forward by hand.
 */
import { useEffect } from 'react'
import { useLocation } from 'react-router'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import { mountScreen } from '../../testing/mount-screen.tsx'
import { createHeldLibrary } from '../testing/held-library.ts'
import {
  SidebarPeekStateProvider,
  type SidebarPeekValue,
  SidebarProvider,
  type SidebarValue,
  useSidebar,
  useSidebarPeek,
} from './index.ts'

let sidebar: SidebarValue
let peek: SidebarPeekValue
let router: ReturnType<typeof mountScreen>['router']

function Probe() {
  const values = { sidebar: useSidebar(), peek: useSidebarPeek() }
  // Without a dependency list this runs after every render of Probe, so the variables hold the
  // latest values.
  useEffect(() => {
    ;({ sidebar, peek } = values)
  })
  return <p id="probe">{useLocation().pathname}</p>
}

const isCollapsed = () => sidebar.isCollapsed
const isPeeking = () => peek.isPeeking

beforeEach(async () => {
  localStorage.clear()
  const content = (
    <SidebarProvider>
      <SidebarPeekStateProvider>
        <Probe />
      </SidebarPeekStateProvider>
    </SidebarProvider>
  )
  router = mountScreen(content, createHeldLibrary({}).domain).router
  await expect.poll(() => document.querySelector('#probe')).toBeTruthy()
  // performance is faked along with the timers, because the quiet time after a collapse is
  // measured with performance.now().
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'performance'] })
})

afterEach(() => {
  vi.useRealTimers()
})

test('who holds the sidebar collapsed changes nothing that is stored', async () => {
  const release = sidebar.holdCollapsed()
  await expect.poll(isCollapsed).toBe(true)
  expect(document.documentElement.dataset.sidebar).toBe('collapsed')
  expect(localStorage.getItem('sidebar-collapsed')).toBe('false')
  release()
  await expect.poll(isCollapsed).toBe(false)

  sidebar.holdCollapsed()
  await expect.poll(isCollapsed).toBe(true)
  // This hold is never released: the toggle alone has to clear it.
  sidebar.toggleCollapsed()
  await expect.poll(isCollapsed).toBe(false)
})

test('the peek waits for a pointer that stays, and for a menu opened from it', async () => {
  sidebar.setIsCollapsed(true)
  await expect.poll(isCollapsed).toBe(true)
  // At 500 ms the 600 ms of quiet are not over, so openPeek sets no timer; the 200 ms transition
  // timer has run out too, hence a count of 0. Another 200 ms makes 700, and the peek may open.
  vi.advanceTimersByTime(500)
  peek.openPeek()
  expect(vi.getTimerCount()).toBe(0)
  vi.advanceTimersByTime(200)
  peek.openPeek()
  vi.advanceTimersByTime(250)
  await expect.poll(isPeeking).toBe(true)

  const menu = document.body.appendChild(document.createElement('div'))
  menu.role = 'menu'
  peek.scheduleClosePeek()
  // The checks at 200, 400, 600 and 800 ms find the menu and each set the next one. The check due
  // at 1000 ms is the one timer left, and it closes the peek now that the menu is gone.
  vi.advanceTimersByTime(900)
  menu.remove()
  expect(vi.getTimerCount()).toBe(1)
  vi.advanceTimersByTime(200)
  await expect.poll(isPeeking).toBe(false)

  peek.openPeek()
  vi.advanceTimersByTime(250)
  await expect.poll(isPeeking).toBe(true)
  void router.navigate('/elsewhere')
  await expect.poll(isPeeking).toBe(false)
  // Going back restores the earlier location key, so this shows that the peek was closed for good
  // and not just hidden.
  void router.navigate(-1)
  await expect.poll(() => document.querySelector('#probe')?.textContent).toBe('/')
  expect(isPeeking()).toBe(false)
})
