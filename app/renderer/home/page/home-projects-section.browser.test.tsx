import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import { createDomain, type Domain, type Project } from '../../foundation/api/index.ts'
import { mountScreen } from '../../testing/mount-screen.tsx'
import { HomeProjectsSection } from './home-projects-section.tsx'

test('projects that could not be loaded are not called missing, and come with a retry', async () => {
  const harbour = { projectId: 'harbour', title: 'Harbour', updatedAt: '2026-01-10' } as Project
  let isAway = true
  const list = async () => {
    if (isAway) throw new Error('The service is away')
    return { projects: [harbour] }
  }
  const domain = { ...createDomain(), getProjectsContext: () => ({ list }) } as unknown as Domain
  mountScreen(<HomeProjectsSection />, domain)
  await expect.element(page.getByText("We couldn't load your projects.")).toBeVisible()
  expect(page.getByText(/No projects yet/).query()).toBeNull()

  isAway = false
  await page.getByRole('button', { name: 'Try again' }).click()
  await expect.element(page.getByRole('link', { name: /Harbour/ })).toBeVisible()
})

test('a search brings what it finds into view', async () => {
  const list = async () => ({ projects: [] })
  const domain = { ...createDomain(), getProjectsContext: () => ({ list }) } as unknown as Domain
  const screen = (
    <>
      <div style={{ height: '90vh' }} />
      <HomeProjectsSection />
    </>
  )
  const { container } = mountScreen(screen, domain)
  const search = page.getByRole('searchbox')
  await search.click()
  await userEvent.keyboard('harbour')
  const section = container.querySelector('section')!
  await expect.poll(() => Math.round(section.getBoundingClientRect().top)).toBe(0)
})
