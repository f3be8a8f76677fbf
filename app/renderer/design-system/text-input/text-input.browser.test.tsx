/*
 * Checks in a real browser what the text controls do with keys, focus and layout. The small
 * components keep the text in state, as a real owner would, because the clearing and the going
 * back only show when the owner's value follows.
 */
import { useState } from 'react'
import { describe, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import { mount } from '../../testing/mount.tsx'
import {
  Dialog,
  DialogContent,
  DialogPortal,
  InlineEditableText,
  InputGroup,
  Textarea,
  TextField,
} from '../index.ts'

test('Escape clears a search field and leaves the dialog around it open', async () => {
  function Search() {
    const [text, setText] = useState('podcast')
    return (
      <Dialog defaultOpen>
        <DialogPortal>
          <DialogContent>
            <InputGroup onClear={() => setText('')} clearLabel="Clear">
              <TextField aria-label="Search" value={text} onValueChange={setText} />
            </InputGroup>
          </DialogContent>
        </DialogPortal>
      </Dialog>
    )
  }
  mount(<Search />)
  const input = page.getByRole('textbox')
  await input.click()
  await userEvent.keyboard('{Escape}')
  // Had Escape closed the dialog, the textbox would be gone and this would fail, so the open
  // dialog is checked here too.
  await expect.element(input).toHaveValue('')
  await expect.element(input).toHaveFocus()
  await input.fill('interview')
  await page.getByRole('button', { name: 'Clear' }).click()
  await expect.element(input).toHaveValue('')
  await expect.element(input).toHaveFocus()
})

describe('an inline text whose owner follows every keystroke', () => {
  // Both tests share this spy and nothing here resets it, so the one that expects no call comes
  // first.
  const ends = vi.fn()

  function ProjectName() {
    const [name, setName] = useState('Draft')
    return (
      <>
        <InlineEditableText
          aria-label="Name"
          value={name}
          onChange={(event) => setName(event.target.value)}
          onEditEnd={ends}
        />
        <output>{name}</output>
      </>
    )
  }

  test('goes back to the text it started from by Escape', async () => {
    mount(<ProjectName />)
    const input = page.getByLabelText('Name')
    await input.click()
    await userEvent.keyboard(' two')
    // An output element has the implicit role status, which is how the owner's copy of the text is
    // read apart from the input.
    await expect.element(page.getByRole('status')).toHaveTextContent('Draft two')
    await userEvent.keyboard('{Escape}')
    await expect.poll(() => page.getByRole('status').element().textContent).toBe('Draft')
    await expect.element(input).toHaveValue('Draft')
    expect(ends).not.toHaveBeenCalled()
  })

  test('reports the change by Enter, and none when nothing changed', async () => {
    mount(<ProjectName />)
    await page.getByLabelText('Name').click()
    await userEvent.keyboard(' two{Enter}')
    expect(ends).toHaveBeenLastCalledWith('Draft two', true)
    // The first Enter opens the text again and the second commits it untouched, hence false.
    await userEvent.keyboard('{Enter}{Enter}')
    expect(ends).toHaveBeenLastCalledWith('Draft two', false)
  })
})

test.for([
  { rows: 1, maxRows: 8, lines: 3, shown: 3 },
  { rows: 1, maxRows: 2, lines: 5, shown: 2 },
  { rows: 3, maxRows: 2, lines: 5, shown: 3 },
  { rows: 3, maxRows: 8, lines: 1, shown: 3 },
])(
  '$lines lines show $shown rows between $rows and $maxRows',
  ({ rows, maxRows, lines, shown }) => {
    const text = Array.from({ length: lines }, () => 'line').join('\n')
    const { container } = mount(<Textarea rows={rows} maxRows={maxRows} value={text} readOnly />)
    const textarea = container.querySelector('textarea')!
    // A line is 22 px, and padding and border take another 22: 3 lines give 88 px. With 3 rows and
    // maxRows 2 the larger counts, so 5 lines still show 3.
    expect(textarea.offsetHeight).toBe(shown * 22 + 22)
    expect(getComputedStyle(textarea).overflowY).toBe('auto')
  },
)
