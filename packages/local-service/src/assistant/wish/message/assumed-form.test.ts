import { expect, test } from 'vitest'

import { firstOrderOf } from '../../../requests/index.ts'
import { formAssumed } from './assumed-form.ts'

test.each([
  ['best moment, once upright once wide', 'clips'],
  ['the best one, upright and wide', 'clips'],
  ['make it square', 'edit'],
  ['cut out the boring bits and make it square', 'edit'],
])('%j wants %s', (text, form) => {
  expect(formAssumed(firstOrderOf(text)).form).toBe(form)
})
