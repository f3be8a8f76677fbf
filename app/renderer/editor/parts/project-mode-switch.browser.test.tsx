import { MemoryRouter } from 'react-router'
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'

import { mount } from '../../testing/mount.tsx'
import { ProjectModeSwitch } from './project-mode-switch.tsx'

test('a page that was refused can be asked for again', async () => {
  const onClick = vi.fn<() => void>()
  mount(
    <MemoryRouter>
      <ProjectModeSwitch mode="editor" render={{ onClick }} />
    </MemoryRouter>,
  )
  const render = page.getByRole('button', { name: 'Render' })
  await render.click()
  await expect.poll(() => onClick.mock.calls.length).toBe(1)
  await render.click()
  await expect.poll(() => onClick.mock.calls.length).toBe(2)
})
