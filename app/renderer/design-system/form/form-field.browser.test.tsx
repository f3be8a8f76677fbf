/*
 * Checks what a form field hands to the control inside it: name, id, flags and the ids of its
 * messages. The remaining tests cover a label that works its switch and the arrow keys of a radio
 * group. The controls are found by role or label where possible, so the accessible names are
 * tested along the way.
 */
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import { mount } from '../../testing/mount.tsx'
import {
  FieldLabel,
  FieldMessage,
  FormField,
  RadioGroup,
  RadioGroupItem,
  Switch,
  TextField,
} from '../index.ts'

test('a control is named, described and marked by its field', async () => {
  // The error message is mounted only together with the invalid flag, so updating from false to
  // true and back adds and then removes one message id.
  const field = (hasError: boolean) => (
    <FormField name="title" isRequired isInvalid={hasError}>
      <FieldLabel>Title</FieldLabel>
      <TextField />
      <FieldMessage id="help">Shown to everyone.</FieldMessage>
      {hasError && <FieldMessage id="error">Too long.</FieldMessage>}
    </FormField>
  )
  const { update } = mount(field(false))
  const input = page.getByRole('textbox', { name: 'Title' })
  await expect.element(input).toHaveAttribute('name', 'title')
  await expect.element(input).toHaveAttribute('aria-describedby', 'help')
  update(field(true))
  // The ids follow the order in which the messages appeared, so the later error comes after help.
  await expect.element(input).toHaveAttribute('aria-describedby', 'help error')
  await expect.element(input).toHaveAttribute('aria-invalid', 'true')
  update(field(false))
  await expect.element(input).toHaveAttribute('aria-describedby', 'help')
})

test('an inner field takes name and flags from the outer one, but keeps its own id', async () => {
  mount(
    <FormField id="outer" name="outer" disabled>
      <FormField id="inner">
        <TextField aria-label="Inner" />
      </FormField>
    </FormField>,
  )
  // The inner field sets only an id. Its disabled state and the name 'outer' therefore have to
  // come from the field around it.
  const input = page.getByLabelText('Inner')
  await expect.element(input).toBeDisabled()
  await expect.element(input).toHaveAttribute('name', 'outer')
  await expect.element(input).toHaveAttribute('id', 'inner')
})

test('a label switches its switch', async () => {
  mount(
    <FormField>
      <FieldLabel>Captions</FieldLabel>
      <Switch />
    </FormField>,
  )
  // The click lands on the label text, not on the switch, so it counts only if the two are tied
  // together.
  await page.getByText('Captions').click()
  await expect.element(page.getByRole('switch', { name: 'Captions' })).toBeChecked()
})

test.for([
  { loop: true, afterLast: 'One' },
  { loop: false, afterLast: 'Two' },
])('arrow keys along a radio group with loop $loop', async ({ loop, afterLast }) => {
  // No orientation is given, so the group is vertical and only the up and down arrows may move the
  // choice.
  mount(
    <RadioGroup defaultValue="one" loop={loop}>
      <RadioGroupItem value="one" aria-label="One" />
      <RadioGroupItem value="two" aria-label="Two" />
    </RadioGroup>,
  )
  await page.getByRole('radio', { name: 'One' }).click()
  // A key of the other axis: the choice has to stay on One.
  await userEvent.keyboard('{ArrowRight}')
  await expect.element(page.getByRole('radio', { name: 'One' })).toBeChecked()
  await userEvent.keyboard('{ArrowDown}')
  await expect.element(page.getByRole('radio', { name: 'Two' })).toBeChecked()
  // Goes past the last item: with loop it comes round to One, without it Two stays checked.
  await userEvent.keyboard('{ArrowDown}')
  await expect.element(page.getByRole('radio', { name: afterLast })).toBeChecked()
})
