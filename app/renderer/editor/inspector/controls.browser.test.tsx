/*
 * Runs the inspector's controls in a browser against a test host, to pin down when a value is only
 * a draft and when it becomes an edit. `mountForSelected` puts a control over a project of two
 * clips with `a` selected; the tests then type, press or change the selection, and compare the
 * draft, the clips' opacities and the store's revision. The last tests cover the font picker,
 * which reports through callbacks, and the functions that read number texts.
 */
import { findClip, removeItems, setClipFraming, setClipOpacity } from '@kavrix/editor-document'
import { image, project } from '@kavrix/editor-document/testing'
import type { ReactNode } from 'react'
import { describe, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import { mount } from '../../testing/mount.tsx'
import { editOf, type EditorHost, selectedIdsOf } from '../host/index.ts'
import { createTestHost, OverHost } from '../testing/index.ts'
import { ColourSwatchButton, FontPicker, NumberField, NumberStepper, SliderField } from './index.ts'
import { parseNumberInput, sanitizeStepperInput } from './number-texts.ts'

function mountForSelected(control: (host: EditorHost, id: string) => ReactNode) {
  const editor = createTestHost(project({ main: [image('a', 0, 2), image('b', 2, 2)] }))
  editor.selectItems('a')
  // The id is read from the host as it is at each render, so after `selectItems('b')` the same
  // control is aimed at `b`. The tests that change the selection depend on this.
  const { update } = mount(
    <OverHost of={editor}>{(host) => control(host, selectedIdsOf(host)[0]!)}</OverHost>,
  )
  // An item without an opacity counts as 1, so an untouched project reads `[1, 1]`.
  const opacities = () => editor.items().map((item) => ('opacity' in item ? item.opacity : 1))
  return { ...editor, opacities, unmount: () => update(null) }
}

/**
 * The value stays 100 whatever is applied, so the field falls back to `100` whenever no typed text
 * is shown.
 */
const opacityField = (host: EditorHost, id: string) => (
  <NumberField
    host={host}
    label="Opacity"
    value={100}
    isValid={(percent) => percent >= 0 && percent <= 100}
    edit={(percent) => editOf((changed) => setClipOpacity(changed, id, percent / 100))}
  />
)

describe('a typed number', () => {
  const field = page.getByLabelText('Opacity')

  test('is a draft until Enter makes it one undo step', async () => {
    const editor = mountForSelected(opacityField)
    await field.fill('4')
    await field.fill('40')
    // Typing reaches the draft alone: 40 percent is 0.4 there, while the items still read 1. Two
    // fills and Enter then add a single revision.
    expect(findClip(editor.store.getDraft()!, 'a')).toMatchObject({ opacity: 0.4 })
    expect(editor.opacities()).toEqual([1, 1])
    await userEvent.keyboard('{Enter}')
    expect([editor.opacities(), editor.store.getSnapshot().revision]).toEqual([[0.4, 1], 1])
  })

  // `140` is out of range and `-` is no number, so leaving the field has nothing to apply. `30` is
  // acceptable, and it is Escape that discards it.
  test.for([
    { text: '140', key: '{Enter}', isInvalid: true },
    { text: '-', key: '{Tab}', isInvalid: true },
    { text: '30', key: '{Escape}', isInvalid: false },
  ])('$text and $key leave neither edit nor draft', async ({ text, key, isInvalid }) => {
    const { store } = mountForSelected(opacityField)
    // A valid 50 comes first, so that there is a draft which the second text or the key has to
    // clear.
    await field.fill('50')
    await field.fill(text)
    expect(field.element().getAttribute('aria-invalid') === 'true').toBe(isInvalid)
    await userEvent.keyboard(key)
    await expect.element(field).toHaveValue('100')
    expect([store.getDraft(), store.getSnapshot().revision]).toEqual([undefined, 0])
  })

  test('lands once on its own clip when another is selected before the field is left', async () => {
    const editor = mountForSelected(opacityField)
    await field.fill('40')
    editor.selectItems('b')
    // The change of selection alone applies the value, to `a`. Enter afterwards finds nothing
    // pending, so the revision stays at 1 and `b` is untouched.
    await expect.poll(editor.opacities).toEqual([0.4, 1])
    await userEvent.keyboard('{Enter}')
    expect([editor.opacities(), editor.store.getSnapshot().revision]).toEqual([[0.4, 1], 1])
  })

  test('is kept when its field goes away, and dropped quietly when its clip did', async () => {
    const kept = mountForSelected(opacityField)
    await field.fill('40')
    kept.unmount()
    expect([kept.opacities(), kept.store.getDraft()]).toEqual([[0.4, 1], undefined])

    const dropped = mountForSelected(opacityField)
    await field.fill('40')
    // With `a` removed, the pending 0.4 has no clip to land on. The one opacity left is that of
    // `b`, and no failure may be reported.
    dropped.store.apply((changed) => removeItems(changed, ['a']))
    dropped.unmount()
    // Lets queued microtasks run first, so that a failure reported just after the unmount would be
    // seen.
    await Promise.resolve()
    expect([dropped.opacities(), dropped.failures]).toEqual([[1], []])
  })
})

// A value of 49.4 lies between whole steps, so a press that merely snapped it to 49 would show up
// as a revision. ArrowLeft is a real change and lands on the whole step 48, hence 0.48.
test('a press on a slider that stands between two steps changes nothing', async () => {
  const editor = mountForSelected((host, id) => (
    <SliderField
      host={host}
      label="Opacity"
      value={49.4}
      edit={(percent) => editOf((changed) => setClipOpacity(changed, id, percent / 100))}
    />
  ))
  const thumb = page.getByRole('slider').element().closest('[data-slider-thumb]')!
  // The same place twice: a real press comes with moves.
  await userEvent.dragAndDrop(thumb, thumb)
  expect(editor.store.getSnapshot().revision).toBe(0)
  await userEvent.keyboard('{ArrowLeft}')
  await expect.poll(editor.opacities).toEqual([0.48, 1])
})

test('a colour is applied when its picker closes', async () => {
  const editor = mountForSelected((host, id) => (
    <ColourSwatchButton
      host={host}
      label="Stroke"
      value="rgba(255, 0, 0, 0.5)"
      edit={(paint) =>
        editOf((changed) =>
          setClipFraming(changed, id, { stroke: { paint, width: 1, style: 'solid' } }),
        )
      }
    />
  ))
  await page.getByRole('button', { name: 'Stroke' }).click()
  await page.getByRole('textbox').first().fill('00FF7F')
  // The typed colour is still a draft. Escape closes the popover, which applies it here, unlike
  // Escape in a number field, which discards.
  expect(editor.store.getSnapshot().revision).toBe(0)
  await userEvent.keyboard('{Escape}')
  await expect.poll(() => editor.items()[0]).toMatchObject({ stroke: { paint: '#00ff7f' } })
})

describe('a size', () => {
  const field = page.getByRole('textbox')
  // Sizes are stored as opacity by dividing by 400, the largest size, so 100 reads back as 0.25.
  // `applied` also records the id each report was made for.
  function mountStepper(value = 24) {
    const applied: string[] = []
    const editor = mountForSelected((host, id) => (
      <NumberStepper
        host={host}
        ariaLabel="Size"
        value={value}
        edit={(size) => editOf((changed) => setClipOpacity(changed, id, size / 400))}
        onApplied={(size) => applied.push(`${id} ${size}`)}
      />
    ))
    return { ...editor, applied }
  }

  test('is applied in clamped halves and from the list, and not after Escape', async () => {
    const { applied, store } = mountStepper()
    // In turn: 1000 is clamped to 400, 12.34 ends at the half 12.5, Escape drops 50, and `abc`
    // leaves no number to apply.
    for (const keys of ['1000{Enter}', '12.34{Enter}', '50{Escape}', 'abc{Enter}']) {
      await field.click()
      await field.clear()
      await userEvent.keyboard(keys)
    }
    await field.click()
    await page.getByRole('button', { name: '48', exact: true }).click()
    await page.getByRole('button', { name: 'Size +' }).click()
    // The last entry is 25 and not 49, because the `value` prop stays 24 throughout and the plus
    // button steps from it.
    expect([applied, store.getDraft()]).toEqual([['a 400', 'a 12.5', 'a 48', 'a 25'], undefined])
  })

  test('has its place among the others in view as soon as they are listed', async () => {
    // 190.5 is not in the list itself, so the list has to open near where it would stand: 200 in
    // view, 8 scrolled out.
    mountStepper(190.5)
    await field.click()
    await expect.element(page.getByRole('button', { name: '200', exact: true })).toBeInViewport()
    await expect.element(page.getByRole('button', { name: '8', exact: true })).not.toBeInViewport()
  })

  test('lands on its own clip when another is selected before the field is left', async () => {
    const editor = mountStepper()
    await field.fill('100')
    editor.selectItems('b')
    await expect.poll(editor.opacities).toEqual([0.25, 1])
    await userEvent.keyboard('{Enter}')
    expect(editor.applied).toEqual(['a 100'])
  })
})

test('a family keeps the weight only if it has it', async () => {
  const reported: string[] = []
  mount(
    <FontPicker
      ariaLabel="Font"
      value="Poppins"
      weight="bold"
      onChange={(family) => reported.push(family)}
      onWeightChange={(family, weight) => reported.push(`${family} ${weight}`)}
    />,
  )
  // Bold is 700. Bangers lacks it and falls back to 400; Roboto has it, so only the family is
  // reported. `Black` is weight 900 in the unfolded list of Poppins, still the family in use
  // because the `value` prop does not change.
  for (const name of ['Bangers', 'Roboto', 'Black']) {
    await page.getByRole('button', { name: 'Font', exact: true }).click()
    await page.getByRole('button', { name, exact: true }).click()
  }
  expect(reported).toEqual(['Bangers 400', 'Roboto', 'Poppins 900'])
})

test('only plain decimal numbers are read', () => {
  expect(['12', ' 12. ', '.5', '-3'].map(parseNumberInput)).toEqual([12, 12, 0.5, -3])
  // `1e3` is a number to JavaScript but is refused here, and so are 400 nines, which would
  // overflow to `Infinity`.
  for (const text of ['', '.', '1e3', '1,5', '1.2.3', '9'.repeat(400)]) {
    expect(parseNumberInput(text)).toBeUndefined()
  }
  // The stepper's function trims text where the parser refuses it: `1.2.3` becomes `1.2`.
  expect(['12.345', '1.2.3', 'abc'].map(sanitizeStepperInput)).toEqual(['12.3', '1.2', ''])
})
