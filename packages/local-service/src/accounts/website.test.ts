import { expect, test } from 'vitest'

import { startTestService } from '../testing/test-service.ts'

test('no other website can read the pages that show people’s accounts', async () => {
  await using service = await startTestService()
  await service.signIn()
  for (const path of ['/desktop/sign-in', '/settings/connections']) {
    const page = await fetch(`${service.address}${path}`)
    expect(await page.text()).toContain('Sam')
    expect(page.headers.get('access-control-allow-origin'), path).toBeNull()
  }
})
