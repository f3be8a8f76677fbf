import { expect, test } from 'vitest'

import { NO_CONTENT } from './answer.ts'
import { createRouteTable } from './route-table.ts'

test('a fixed segment wins over an open one, whatever rows lie between them', () => {
  const paths = ['/posts/:id', '/posts', '/posts/limits']
  const table = createRouteTable(
    paths.map((path) => ({ method: 'GET', path, answer: () => NO_CONTENT })),
  )
  expect(table.find('GET', '/posts/limits')?.route.path).toBe('/posts/limits')
})
