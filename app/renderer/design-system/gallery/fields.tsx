/*
 * Shows the text inputs, selects and inline editors with sample content. The first sheet wraps
 * each input in a FormField, which supplies the required, invalid, coloured, disabled or read-only
 * state to the label, input and message inside it. Later sheets use the controls on their own, so
 * each names itself with an aria-label in place of a FieldLabel.
 */
import { SearchIcon } from 'lucide-react'

import {
  FieldLabel,
  FieldMessage,
  FormField,
  InlineEditableText,
  InputGroup,
  InputLeadingAddon,
  InputTrailingAddon,
  Select,
  Textarea,
  TextField,
} from '../index.ts'
import { Row, Sheet } from './sheet.tsx'

/**
 * Shared by three selects. The value is what a select matches and reports, the label what it
 * displays: value "high" shows "High quality". Without as const the values widen to string, so
 * these selects accept any string as their value.
 */
const QUALITIES = [
  { value: 'high', label: 'High quality' },
  { value: 'small', label: 'Small file' },
]

/**
 * The counter examples both start below their limits: the alert field holds 36 of 40 characters
 * and the prompt 66 of 200. Two selects are pinned to "high" with no onChange, so a pick in the
 * enabled one does not stick, while the one with a placeholder has no value and keeps its own
 * selection. One inline editor gets no default text, to show its empty look.
 */
export function Fields() {
  return (
    <>
      <Sheet title="Text field">
        <div className="grid grid-cols-3 gap-x-6 gap-y-5">
          <FormField isRequired>
            <FieldLabel>Name</FieldLabel>
            <TextField defaultValue="Interview with Ana" />
            <FieldMessage>Shown on the clip's page.</FieldMessage>
          </FormField>
          <FormField isInvalid>
            <FieldLabel>Name</FieldLabel>
            <TextField placeholder="My clip" />
            <FieldMessage>Give the clip a name.</FieldMessage>
          </FormField>
          <FormField state="alert">
            <FieldLabel>Name</FieldLabel>
            <TextField defaultValue="Interview with Ana and everyone else" counterMax={40} />
            <FieldMessage>Long names are cut on phones.</FieldMessage>
          </FormField>
          <FormField state="success">
            <FieldLabel>Address</FieldLabel>
            <TextField defaultValue="ana-interview" />
            <FieldMessage>This address is free.</FieldMessage>
          </FormField>
          <FormField disabled>
            <FieldLabel>Disabled</FieldLabel>
            <TextField defaultValue="Interview with Ana" />
          </FormField>
          <FormField readOnly>
            <FieldLabel>Read only</FieldLabel>
            <TextField defaultValue="Interview with Ana" />
          </FormField>
        </div>
      </Sheet>
      <Sheet title="Input group, select, text area">
        <div className="grid grid-cols-3 items-start gap-x-6 gap-y-5">
          <InputGroup leadingIcon={<SearchIcon />} onClear={() => {}} clearLabel="Clear">
            <TextField aria-label="Search" defaultValue="Podcast" />
          </InputGroup>
          <InputGroup>
            <InputLeadingAddon>https://</InputLeadingAddon>
            <TextField aria-label="Address" defaultValue="kavrix.test" />
            <InputTrailingAddon>/clips</InputTrailingAddon>
          </InputGroup>
          <InputGroup disabled>
            <InputLeadingAddon>https://</InputLeadingAddon>
            <TextField aria-label="Address" defaultValue="kavrix.test" />
          </InputGroup>
          <Select aria-label="Quality" items={QUALITIES} value="high" />
          <Select aria-label="Quality" items={QUALITIES} placeholder="Choose a quality" />
          <Select aria-label="Quality" items={QUALITIES} value="high" disabled />
          <Textarea aria-label="Prompt" placeholder="Describe the clips you want" rows={3} />
          <Textarea
            aria-label="Prompt"
            defaultValue="Find the three funniest moments and keep each under forty seconds."
            counterMax={200}
          />
          <TextField aria-label="Search" shape="full" inputSize="sm" placeholder="Pill, small" />
        </div>
      </Sheet>
      <Sheet title="Inline edit">
        <Row label="text">
          <InlineEditableText aria-label="Name" defaultValue="Interview with Ana" dynamicScaling />
          <InlineEditableText aria-label="Name" dynamicScaling />
          <InlineEditableText aria-label="Name" defaultValue="Disabled" dynamicScaling disabled />
          <InlineEditableText aria-label="Name" defaultValue="Bold" dynamicScaling boldSpan />
        </Row>
      </Sheet>
    </>
  )
}
