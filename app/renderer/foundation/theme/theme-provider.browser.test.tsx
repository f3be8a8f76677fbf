import { useEffect } from 'react'
import { createRoot, type Root } from 'react-dom/client'
import { afterEach, beforeEach, expect, test } from 'vitest'

import { type ResolvedTheme, ThemeProvider, useColorMode } from './index.ts'

let root: Root
let mode: ReturnType<typeof useColorMode> | undefined

function Probe() {
  const current = useColorMode()
  useEffect(() => {
    mode = current
  })
  return null
}

function show(forcedTheme?: ResolvedTheme): void {
  root.render(
    <ThemeProvider forcedTheme={forcedTheme} disableTransitionOnChange>
      <Probe />
    </ThemeProvider>,
  )
}

const shownTheme = () => document.documentElement.getAttribute('data-theme')

beforeEach(() => {
  mode = undefined
  root = createRoot(document.body.appendChild(document.createElement('div')))
})

afterEach(() => {
  root.unmount()
  localStorage.removeItem('theme')
  document.cookie = 'theme=; path=/; max-age=0'
})

test('a chosen theme shows at once and stays chosen', async () => {
  show()
  await expect.poll(() => mode?.colorMode).toBe('light')
  mode!.setColorMode('dark')
  await expect.poll(shownTheme).toBe('dark')
  expect(document.documentElement.style.colorScheme).toBe('dark')
  expect(document.cookie).toContain('theme=dark')
  expect(localStorage.getItem('theme')).toBe('dark')
})

test('a page that forces its theme leaves the choice alone', async () => {
  localStorage.setItem('theme', 'dark')
  show('light')
  await expect.poll(shownTheme).toBe('light')
  await expect.poll(() => mode?.colorMode).toBe('dark')
  show()
  await expect.poll(shownTheme).toBe('dark')
})
