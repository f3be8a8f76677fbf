import { useState } from 'react'
import { z } from 'zod'

import { storedJson } from '../../foundation/stored-values/index.ts'
import type { PublishFormValues, PublishTarget } from '../publications/index.ts'

const typedText = z.object({ value: z.string(), isFromSuggestion: z.boolean() }).optional()

const typedTexts = z.object({ title: typedText, description: typedText }).catch({})

type Field = keyof z.infer<typeof typedTexts>

export type TypedTexts = ReturnType<typeof typedTextsOf>

/** What was typed for a post outlives its form and the application, until the post has gone out. */
export function typedTextsOf(projectId: string, platform: PublishTarget) {
  const stored = storedJson(`post-texts:${projectId}:${platform}`)
  const read = () => typedTexts.parse(stored.read())
  return {
    of: (field: Field) => read()[field],
    set: (field: Field, text: z.infer<typeof typedText>) =>
      stored.write({ ...read(), [field]: text }),
    /** Unless the next post is being written already. */
    forgetSent({ title, description }: PublishFormValues): void {
      const kept = read()
      const isSent =
        (kept.title?.value ?? title) === title &&
        (kept.description?.value ?? description) === description
      if (isSent) stored.clear()
    },
  }
}

/** Follows the suggestion, which may come late, until the person types. */
export function useSuggestedText(
  { typedTexts: texts }: { typedTexts: TypedTexts },
  field: Field,
  seed: string,
  clamp: (text: string) => string,
) {
  const [typed, setTyped] = useState(() => texts.of(field))
  const text = typed ?? { value: clamp(seed), isFromSuggestion: Boolean(seed) }
  function edit(value: string): void {
    const edited = { ...text, value: clamp(value) }
    // Who leaves an emptied field finds the suggestion again.
    texts.set(field, edited.value ? edited : undefined)
    setTyped(edited)
  }
  return { ...text, edit }
}
