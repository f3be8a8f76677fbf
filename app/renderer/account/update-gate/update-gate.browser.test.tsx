/*
 * Drives the update gate through a fake bridge and checks when the application shows, when it is
 * covered and what the restart offer does. `show` mounts the gate, `publish` sends it a state as
 * the bridge would, and `requests` records the calls that the buttons cause, in order. The first
 * answer from `current` and the later notices are controlled separately, because the gate treats
 * them differently.
 */
import type {
  DesktopAppUpdate,
  DesktopUpdateRestart,
  DesktopUpdatesBridge,
} from '@kavrix/desktop-bridge'
import { beforeEach, expect, test } from 'vitest'
import { page } from 'vitest/browser'

import { showToast, Toaster } from '../../design-system/index.ts'
import { getI18n } from '../../foundation/locale/index.ts'
import { mount } from '../../testing/mount.tsx'
import { UpdateGate } from './index.ts'

/**
 * Shows as `50% · 2 of 3 MB`: the fraction gives 50, 1.5 megabytes round to 2 and 3 stay 3.
 * `isInstalledOnArrival` is what makes this download block the application.
 */
const DOWNLOADING = {
  stage: 'downloading',
  version: '2.0.0',
  fraction: 0.5,
  downloadedBytes: 1_500_000,
  totalBytes: 3_000_000,
  isRequired: false,
  isInstalledOnArrival: true,
} as const

let listener: ((state: DesktopAppUpdate) => void) | undefined
let requests: string[]

/**
 * By default the first answer never comes, so the screen shows just what a test publishes, and a
 * restart is refused because of an export.
 */
function show({
  current = () => new Promise<DesktopAppUpdate>(() => {}),
  restart = { kind: 'refused', reason: 'export-in-progress' } as DesktopUpdateRestart,
} = {}): void {
  const updates: DesktopUpdatesBridge = {
    current,
    onChange: (added) => {
      listener = added
      return () => {}
    },
    continueWithoutWaiting: async () => void requests.push('continue'),
    retry: async () => void requests.push('retry'),
    restartToInstall: async () => restart,
  }
  mount(
    <>
      <Toaster duration={Infinity} />
      <UpdateGate updates={updates} openDownloadPage={async () => void requests.push('website')}>
        <p>The application</p>
        <input aria-label="Draft" />
      </UpdateGate>
    </>,
  )
}

async function publish(state: DesktopAppUpdate): Promise<void> {
  // The gate subscribes in an effect after mounting, so the listener may not be there yet when a
  // test publishes.
  await expect.poll(() => listener).toBeDefined()
  listener!(state)
}

const text = (words: string) => page.getByText(words, { exact: true })
const button = (name: string) => page.getByRole('button', { name, exact: true })

beforeEach(() => {
  requests = []
  listener = undefined
})

test('holds the application back until the update state is known', async () => {
  let answer: (state: DesktopAppUpdate) => void = () => {}
  show({ current: () => new Promise((resolve) => (answer = resolve)) })
  await expect.element(text('Looking for updates…')).toBeVisible()
  await publish({ stage: 'up-to-date' })
  // Comes after a notice and is therefore ignored; the application stays open instead of giving
  // way to the failure screen.
  answer({ stage: 'failed' })
  await expect.element(text('The application')).toBeVisible()
})

test('opens when the state cannot be read', async () => {
  // An unreadable state counts as up to date, so a broken update check does not lock people out.
  show({ current: () => Promise.reject(new Error('no answer')) })
  await expect.element(text('The application')).toBeVisible()
})

test('shows the download and lets people go on unless the update is required', async () => {
  show()
  await publish(DOWNLOADING)
  await expect.element(text('50% · 2 of 3 MB')).toBeVisible()
  await button('Open without waiting').click()
  expect(requests).toEqual(['continue'])

  // With a total of 0 there is no size to show and the text falls back to the percentage. A
  // required update also takes away the button to go on.
  await publish({ ...DOWNLOADING, isRequired: true, totalBytes: 0 })
  await expect.element(text('50% downloaded')).toBeVisible()
  await expect.element(button('Open without waiting')).not.toBeInTheDocument()

  await publish({ stage: 'failed' })
  await button('Try again').click()
  await button('Download from the website').click()
  expect(requests).toEqual(['continue', 'retry', 'website'])
})

test('work that an open application holds outlasts a restart that was called off', async () => {
  show({ current: async () => ({ stage: 'ready', version: '2.0.0', isRequired: false }) })
  // The input keeps its own value, so the text survives only if the application is never
  // unmounted.
  await page.getByLabelText('Draft').fill('A take')
  await publish({ stage: 'installing', version: '2.0.0' })
  // The gate renders its `main` element just while it blocks, which makes the role a sign of being
  // covered.
  await expect.element(page.getByRole('main')).toBeVisible()
  await publish({ stage: 'ready', version: '2.0.0', isRequired: false })
  await expect.element(page.getByRole('main')).not.toBeInTheDocument()
  await expect.element(page.getByLabelText('Draft')).toHaveValue('A take')
})

test('offers the restart again when an export stood in its way', async () => {
  show({ current: async () => ({ stage: 'ready', version: '2.0.0', isRequired: false }) })
  await expect.element(text('The application')).toBeVisible()
  await expect.element(button('Restart')).toBeVisible()
  // Closed without an answer, it would not come back.
  expect(button('Dismiss notification').query()).toBeNull()
  // The fake refuses the restart, and the offer has to remain next to the reason.
  await button('Restart').click()
  const refusal = text('An export is in progress. Restart when it finishes.')
  await expect.element(refusal).toBeVisible()
  await expect.element(button('Restart')).toBeVisible()

  await button('Later').click()
  await expect.element(button('Restart')).not.toBeInTheDocument()
  // A page opened meanwhile brings its own texts.
  getI18n().addResourceBundle('en', 'home', {})
  // Leaves a frame for the new texts to cause a render, which must not bring back the postponed
  // offer.
  await new Promise(requestAnimationFrame)
  // Serves as a marker: once this toast is visible, the toaster has drawn again and the missing
  // offer is a real result.
  showToast({ title: 'Saved' })
  await expect.element(text('Saved')).toBeVisible()
  await expect.element(button('Restart')).not.toBeInTheDocument()

  // Postponing 2.0.0 does not silence 2.0.1, and a required version cannot be postponed.
  await publish({ stage: 'ready', version: '2.0.1', isRequired: true })
  await expect.element(text('Restart to keep using Kavrix')).toBeVisible()
  await expect.element(button('Later')).not.toBeInTheDocument()
})
