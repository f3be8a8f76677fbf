import { expect, test } from 'vitest'

import { isAttachmentPreparing, type LocalAttachment } from './local-attachment.ts'

test.each([
  [{ kind: 'registering' }, true],
  [{ kind: 'downloading' }, true],
  [{ kind: 'reading' }, true],
  [{ kind: 'ready', uploadCopy: { kind: 'preparing' } }, true],
  [{ kind: 'ready', uploadCopy: { kind: 'prepared' } }, false],
  [{ kind: 'ready', uploadCopy: { kind: 'failed' } }, false],
  [{ kind: 'failed' }, false],
])('%j is being prepared: %s', (status, isPreparing) => {
  expect(isAttachmentPreparing({ status } as LocalAttachment)).toBe(isPreparing)
})
