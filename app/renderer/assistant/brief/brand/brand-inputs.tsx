/*
 * Shows what a brand already holds and collects additions: files by dropping or picking, links by
 * typing or pasting. Both inputs are controlled: they receive the whole list and report each
 * change as a new list, leaving the given one untouched. brandFileSlotOf sorts added files into
 * slots, which also decides which saved files they hide, and brandLinkOf must accept a text before
 * it joins the links. Only the link form holds React state, for its text and whether that was
 * refused.
 */
import {
  CheckIcon,
  FileTextIcon,
  GlobeIcon,
  ImageIcon,
  LinkIcon,
  StampIcon,
  UploadIcon,
  VideoIcon,
  XIcon,
} from 'lucide-react'
import { type ReactNode, useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { Button, FileDropArea, IconButton, TextField } from '../../../design-system/index.ts'
import { type BrandFileSlot, type BrandKit, brandFileSlotOf } from './brand-kit.ts'
import { brandLinkLabelOf, brandLinkOf, brandLinkSiteOf } from './brand-links.ts'

/**
 * At this many links the form disappears, and it returns when one is removed. The list itself is
 * not cut, so a longer one still shows in full.
 */
const MAX_LINKS = 5
const BRAND_FILES = { 'image/*': [], 'video/*': [], 'application/pdf': [] }
const SLOT_ICONS = { logo: <StampIcon />, reference: <ImageIcon />, document: <FileTextIcon /> }

type ListProps<Entry> = { values: readonly Entry[]; onChange: (values: readonly Entry[]) => void }

function RemoveButton({ onClick }: { onClick: () => void }) {
  const { t } = useTranslation('assistant')
  return (
    <IconButton
      size="xs"
      shape="pill"
      variant="ghost"
      aria-label={t('brand_kit.remove')}
      onClick={onClick}
    >
      <XIcon />
    </IconButton>
  )
}

type BrandChipProps = { icon: ReactNode; name: string; children?: ReactNode }

/**
 * The right padding depends on the content: a chip with a remove button gets less of it than a
 * plain saved one. Long names are cut at the chip's maximum width.
 */
function BrandChip({ icon, name, children }: BrandChipProps) {
  return (
    <li className="flex h-8 max-w-56 items-center gap-1.5 rounded-full bg-neutral-container pr-3 pl-3 text-caption has-[button]:pr-1 [&>svg]:size-3.5 [&>svg]:shrink-0">
      {icon}
      <span className="truncate">{name}</span>
      {children}
    </li>
  )
}

/**
 * Picks the text for a saved file without a name; a logo and a reference both read as an image.
 */
const SLOT_KINDS = { logo: 'image', reference: 'image', document: 'pdf' } as const

type SavedBrandProps = {
  kit: BrandKit
  added: { files: readonly File[]; links: readonly string[] }
}

/** What the brand holds already, but for the files that the added ones will replace. */
export function SavedBrand({ kit, added }: SavedBrandProps) {
  const { t } = useTranslation('assistant')
  // A slot holds one file, so an added file hides the saved one in its slot: adding logo.png takes
  // away the saved logo but leaves the reference and the document.
  const replaced = new Set(added.files.map(brandFileSlotOf))
  // Links add up instead of replacing each other, so only those that were added again are left
  // out.
  const links = kit.links.filter((link) => !added.links.includes(link))
  // Object.keys returns plain strings, hence the cast. brandKitOf creates a key only for a slot
  // with a media id, and the assertion on the file below counts on that.
  const slots = (Object.keys(kit.files) as BrandFileSlot[]).filter((slot) => !replaced.has(slot))
  return (
    <ul aria-label={t('brief.style.own')} className="flex flex-wrap gap-2 empty:hidden">
      {slots.map((slot) => {
        const { name, thumbnailUrl } = kit.files[slot]!
        const picture = thumbnailUrl && (
          <img src={thumbnailUrl} alt="" className="size-5 shrink-0 object-contain" />
        )
        // The || also catches empty text, which ?? would let through: an empty name falls back to
        // the translated kind, and a missing thumbnail to the icon of the slot.
        return (
          <BrandChip
            key={slot}
            icon={picture || SLOT_ICONS[slot]}
            name={name || t(`brief_questions.kind_${SLOT_KINDS[slot]}`)}
          />
        )
      })}
      {links.map((link) => (
        <BrandChip key={link} icon={<LinkIcon />} name={brandLinkLabelOf(link)} />
      ))}
    </ul>
  )
}

export function BrandFilesInput({ values: files, onChange }: ListProps<File>) {
  const { t } = useTranslation('assistant')
  // New files go after the old ones, with no limit on size and no check for duplicates. The index
  // is the key, and what a removal goes by, because two files may share a name. The chips hold no
  // state, so nothing moves to the wrong one when the indexes shift.
  return (
    <>
      <FileDropArea
        accept={BRAND_FILES}
        multiple
        maxSize={Infinity}
        title={t('resources.drop_here')}
        className="*:rounded-extra-large *:p-3"
        onFileSelect={(added) => onChange([...files, ...added])}
      >
        <div className="flex items-center justify-center gap-3">
          <UploadIcon aria-hidden className="size-5 shrink-0 text-on-surface-muted" />
          <div>
            <p className="text-body-2 font-semibold">{t('brand_questions.share_drop')}</p>
            <p className="text-caption text-on-surface-muted">{t('brand_questions.share_kinds')}</p>
          </div>
        </div>
      </FileDropArea>
      <ul className="flex flex-wrap gap-2 empty:hidden">
        {files.map((file, index) => (
          <BrandChip key={index} icon={SLOT_ICONS[brandFileSlotOf(file)]} name={file.name}>
            <RemoveButton onClick={() => onChange(files.toSpliced(index, 1))} />
          </BrandChip>
        ))}
      </ul>
    </>
  )
}

function BrandLinkForm({ onAdd }: { onAdd: (link: string) => void }) {
  const { t } = useTranslation('assistant', { keyPrefix: 'brand_kit' })
  const [field, setField] = useState({ text: '', isInvalid: false })
  // Serves both submitting and pasting. The result tells whether the text was taken; only then is
  // the field emptied, while a refused text is left for the caller to handle.
  const add = (text: string): boolean => {
    const link = brandLinkOf(text)
    if (!link) return false
    onAdd(link)
    setField({ text: '', isInvalid: false })
    return true
  }
  // noValidate turns off the browser's own URL check, which would refuse example.com for want of a
  // scheme although brandLinkOf accepts it. A pasted link is added at once, and the default is
  // prevented so that it does not land in the field too. Other pasted text goes in as usual, and
  // an error appears only on submitting.
  return (
    <form
      noValidate
      className="flex flex-wrap gap-2"
      onSubmit={(event) => {
        event.preventDefault()
        if (!add(field.text)) setField({ ...field, isInvalid: true })
      }}
    >
      <div className="relative min-w-0 flex-1">
        <TextField
          type="url"
          inputSize="sm"
          autoCapitalize="none"
          autoCorrect="off"
          spellCheck={false}
          className="pl-9"
          aria-label={t('links')}
          aria-invalid={field.isInvalid}
          state={field.isInvalid ? 'error' : undefined}
          placeholder={t('links_placeholder')}
          value={field.text}
          onValueChange={(text) => setField({ text, isInvalid: false })}
          onPaste={(event) => {
            if (add(event.clipboardData.getData('text/plain'))) event.preventDefault()
          }}
        />
        <LinkIcon
          aria-hidden
          className="pointer-events-none absolute top-1/2 left-3 size-4 -translate-y-1/2 text-on-surface-muted"
        />
      </div>
      <Button type="submit" size="sm" variant="tinted" intent="basic">
        {t('links_add')}
      </Button>
      {field.isInvalid && (
        <p role="alert" className="w-full text-caption text-error">
          {t('links_invalid')}
        </p>
      )}
    </form>
  )
}

export function BrandLinksInput({ values: links, onChange }: ListProps<string>) {
  const { t } = useTranslation('assistant')
  const list = useRef<HTMLUListElement>(null)
  // The count at the last run of the effect tells adding from removing: going from 2 to 3 scrolls,
  // going from 3 to 2 does not. Starting at the current length keeps the first render from
  // scrolling.
  const shownCount = useRef(links.length)
  // The card around it scrolls, and an added link may lie below its edge.
  useEffect(() => {
    if (links.length > shownCount.current)
      list.current?.lastElementChild?.scrollIntoView({ block: 'nearest' })
    // Updated after removals as well; otherwise going from 3 to 2 and back to 3 would not scroll
    // to the new link.
    shownCount.current = links.length
  }, [links.length])
  // The Set drops a link that is listed already, so adding it again only clears the field. Keys
  // and removal both go by the link's text and need it to be unique.
  return (
    <>
      {links.length < MAX_LINKS && (
        <BrandLinkForm onAdd={(link) => onChange([...new Set([...links, link])])} />
      )}
      <ul ref={list} className="flex flex-col gap-1.5 empty:hidden">
        {links.map((link) => {
          // A known video site supplies its name and the video icon; null leads to the globe and
          // the general web label.
          const site = brandLinkSiteOf(link)
          const SiteIcon = site ? VideoIcon : GlobeIcon
          return (
            <li
              key={link}
              className="flex items-center gap-3 rounded-field bg-surface-variant px-3 py-1.5 text-caption"
            >
              <SiteIcon aria-hidden className="size-4 shrink-0 text-on-surface-muted" />
              <div className="min-w-0 flex-1">
                <p className="flex items-center gap-1 font-semibold">
                  {site ?? t('brand_kit.link_web')}
                  <CheckIcon aria-hidden className="size-3.5 text-success" />
                </p>
                <p className="truncate text-on-surface-muted">{brandLinkLabelOf(link)}</p>
              </div>
              <RemoveButton onClick={() => onChange(links.filter((other) => other !== link))} />
            </li>
          )
        })}
      </ul>
    </>
  )
}
