/*
 * Holds the draft of a brand answer for one conversation and writes it out on save. The kind
 * decides what reaches the brand kit: 'colours' replaces its colours, 'mine' adds links and files,
 * and other kinds write nothing there. Only after that write does save record whether the brand is
 * left out, and it reports success as a boolean instead of throwing.
 */
import { useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { showToast } from '../../design-system/index.ts'
import {
  BRAND_PALETTES,
  type BrandAnswer,
  brandFileSlotOf,
  filmLogoOf,
  useBrandKit,
} from '../brief/brand/index.ts'
import { leaveBrandOut } from './brief-question-steps.ts'

export function useBrandAnswer(conversationId: string) {
  const { t } = useTranslation('assistant')
  const brand = useBrandKit()
  const [answer, setAnswer] = useState<BrandAnswer>({
    kind: null,
    files: [],
    links: [],
    colors: BRAND_PALETTES[0].colors,
  })
  const [isSaving, setSaving] = useState(false)
  // Files an earlier save has taken up, known by object identity, so that saving again does not
  // attach them twice. A WeakSet does not keep them in memory.
  const attached = useRef(new WeakSet<File>())
  const { kind, files, links } = answer
  const colors = answer.colors.filter((color) => color !== undefined)

  const change = (changes: Partial<BrandAnswer>) => {
    // Switching to 'colours' loads the kit's saved colours, if there are any. They are spread last
    // and so win over the draft's; staying on 'colours' leaves edits alone.
    const saved = changes.kind === 'colours' && kind !== 'colours' ? brand.kit?.colors : undefined
    setAnswer({ ...answer, ...changes, ...(saved?.length && { colors: saved }) })
  }

  const write = async () => {
    if (kind === 'colours') await brand.change(() => ({ colors }))
    if (kind !== 'mine') return
    // The Set keeps a repeated save from adding the same link twice.
    await brand.change((kit) => ({ links: [...new Set([...kit.links, ...links])] }))
    for (const file of files.filter((each) => !attached.current.has(each))) {
      attached.current.add(file)
      brand.attach(brandFileSlotOf(file), await filmLogoOf(file))
    }
  }

  /** False when the answer could not be taken; it then stays for another try. */
  const save = async (): Promise<boolean> => {
    setSaving(true)
    try {
      await write()
      leaveBrandOut(conversationId, kind === 'yours')
      return true
    } catch {
      showToast({ status: 'danger', title: t('resources.change_failed') })
      return false
    } finally {
      setSaving(false)
    }
  }

  const { kit } = brand
  // What the kit already holds counts as well: 'mine' with nothing new is complete if the kit has
  // one file or link.
  const given = [...files, ...links, ...Object.keys(kit?.files ?? {}), ...(kit?.links ?? [])]
  const isGiven =
    kind === 'yours' ||
    (kind === 'colours' && colors.length > 0) ||
    (kind === 'mine' && given.length > 0)
  return { answer, kit, change, save, isSaving, isGiven }
}
