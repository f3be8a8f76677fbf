import { useState } from 'react'
import { z } from 'zod'

import { storedJson } from '../../foundation/stored-values/index.ts'
import {
  type Category,
  type PublishFormValues,
  type PublishTarget,
  TIKTOK_PRIVACY_LEVELS,
  YOUTUBE_CATEGORY_IDS,
  YOUTUBE_VISIBILITIES,
} from '../publications/index.ts'

const typedText = z
  .object({ value: z.string(), isFromSuggestion: z.boolean() })
  .optional()
  .catch(undefined)

const categories = Object.keys(YOUTUBE_CATEGORY_IDS) as Category[]
const choice = z.boolean().optional().catch(undefined)

const choices = z.object({
  /** Absent while the post is to go out at once. */
  scheduledDate: z.string().optional().catch(undefined),
  visibility: z.enum(YOUTUBE_VISIBILITIES).optional().catch(undefined),
  category: z.enum(categories).optional().catch(undefined),
  privacyLevel: z.enum(TIKTOK_PRIVACY_LEVELS).optional().catch(undefined),
  allowComment: choice,
  allowDuet: choice,
  allowStitch: choice,
  disclosureEnabled: choice,
  discloseBrand: choice,
  discloseBrandedContent: choice,
  shareToFeed: choice,
  aiGenerated: choice,
})

const fields = choices.extend({ title: typedText, description: typedText }).catch({})

type Fields = z.infer<typeof fields>
type Choices = z.infer<typeof choices>

export type KeptFields = ReturnType<typeof keptFieldsOf>

/** What was filled in for a post outlives its form and the application, until the post has gone out. */
export function keptFieldsOf(projectId: string, platform: PublishTarget) {
  const stored = storedJson(`post-texts:${projectId}:${platform}`)
  const read = () => fields.parse(stored.read())
  return {
    read,
    change: (changes: Fields) => stored.write({ ...read(), ...changes }),
    /** Unless the next post is being written already. */
    forgetSent(values: PublishFormValues): void {
      const { title, description, scheduledDate } = read()
      const isSent =
        (title?.value ?? values.title) === values.title &&
        (description?.value ?? values.description) === values.description &&
        (scheduledDate ?? values.scheduledDate) === values.scheduledDate
      if (isSent) stored.clear()
    },
  }
}

/** Follows the suggestion, which may come late, until the person types. */
export function useSuggestedText(
  { keptFields }: { keptFields: KeptFields },
  field: 'title' | 'description',
  seed: string,
  clamp: (text: string) => string,
) {
  const [typed, setTyped] = useState(() => keptFields.read()[field])
  const text = typed ?? { value: clamp(seed), isFromSuggestion: Boolean(seed) }
  function edit(value: string): void {
    const edited = { ...text, value: clamp(value) }
    // Who leaves an emptied field finds the suggestion again.
    keptFields.change({ [field]: edited.value ? edited : undefined })
    setTyped(edited)
  }
  return { ...text, edit }
}

/** As they were left last; absent until somebody chooses. */
export function useKeptChoices({ keptFields }: { keptFields: KeptFields }) {
  const [chosen, setChosen] = useState<Choices>(keptFields.read)
  function choose(changes: Choices): void {
    keptFields.change(changes)
    setChosen({ ...chosen, ...changes })
  }
  return { ...chosen, choose }
}
