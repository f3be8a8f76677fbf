/*
 * Lists animated backgrounds that fit the project's format and, once one is in use and loaded,
 * offers its texts for editing. Choosing a tile imports the file and makes it the backdrop. Typed
 * texts are stored as overrides on that backdrop, while the animation data stays the source of
 * paths and default values.
 */
import { type Backdrop, type LottieOverride, mediaFromUrl } from '@kavrix/editor-document'
import { LottiePropertyType } from '@kavrix/engine/lottie-document'
import { applyLottieProperties } from '@kavrix/project-import'
import { useMemo } from 'react'
import { useTranslation } from 'react-i18next'

import { FieldLabel, FormField, Textarea } from '../../../../design-system/index.ts'
import { type EditingProps, useLiveEdit } from '../../../inspector/index.ts'
import { catalogFormatOf, projectOrientationOf, useMotionBackgrounds } from '../../catalog/index.ts'
import { CatalogNote, NamedTile, TileGrid, TilePicture } from '../../parts/index.ts'
import type { BackgroundChoice } from './background-choice.ts'
import { assetUrlOf } from './background-edits.ts'

export function MotionBackgroundsTab({ host, current, editTo, choose }: BackgroundChoice) {
  const { t } = useTranslation('editor')
  const format = catalogFormatOf(projectOrientationOf(host.project))
  const query = useMotionBackgrounds(format)
  // Keeps exact matches alone; entries for 'any' format already carry the requested one. Until
  // data arrives the list is empty.
  const entries = query.data?.filter((entry) => entry.format === format) ?? []
  const lottie = current?.kind === 'lottie' ? current : undefined
  const media = lottie && host.editor?.getMedia().get(lottie.assetId)
  // Stays undefined until the asset is there as lottie media, which keeps the text fields hidden.
  const animation = media && 'kind' in media && media.kind === 'lottie' ? media.data : undefined
  // The backdrop holds an asset id and no catalogue id, so the pressed tile is found by comparing
  // file addresses.
  return (
    <>
      <CatalogNote
        query={query}
        emptyText={entries.length === 0 ? t('background_panel.motion.empty') : undefined}
      />
      <TileGrid>
        {entries.map(({ id, displayName, fileUrl, thumbnailPreviewUrl }) => (
          <NamedTile
            key={id}
            name={displayName}
            isPressed={lottie !== undefined && assetUrlOf(host, lottie.assetId) === fileUrl}
            onClick={() =>
              choose(async () => ({
                kind: 'lottie',
                assetId: await host.media.import(mediaFromUrl(fileUrl, 'lottie', displayName)),
              }))
            }
          >
            <TilePicture src={thumbnailPreviewUrl} />
          </NamedTile>
        ))}
      </TileGrid>
      {lottie && animation && (
        <BackdropTexts host={host} editTo={editTo} backdrop={lottie} animation={animation} />
      )}
    </>
  )
}

type BackdropTextsProps = Pick<BackgroundChoice, 'host' | 'editTo'> & {
  backdrop: Extract<Backdrop, { kind: 'lottie' }>
  animation: unknown
}

function BackdropTexts({ host, editTo, backdrop, animation }: BackdropTextsProps) {
  const { t } = useTranslation('editor')
  // Depends on the animation alone, so typing does not read all its properties again.
  const properties = useMemo(
    () =>
      applyLottieProperties(animation).properties.filter(
        ({ type }) => type === LottiePropertyType.TEXT,
      ),
    [animation],
  )
  const overrides: readonly LottieOverride[] = backdrop.overrides ?? []
  const texts = properties.map((property) => {
    // An override is matched by path; without one the text from the animation shows, or an empty
    // string if it has none.
    const override = overrides.find(({ kind, path }) => kind === 'text' && path === property.path)
    const value = override?.kind === 'text' ? override.value : String(property.value ?? '')
    return { ...property, value }
  })

  function retype(index: number, value: string) {
    // All texts are passed with one replaced: for 'NEW' and 'EPISODE', retyping index 1 as 'PILOT'
    // hands over 'NEW' and 'PILOT'. The method with() copies the array, so the rendered list is
    // not changed.
    const typed = applyLottieProperties(animation, texts.with(index, { ...texts[index]!, value }))
    // Old text overrides must go: they would stand before the new ones, and the lookup by path
    // above would find them first. Other kinds are kept.
    const others = overrides.filter(({ kind }) => kind !== 'text')
    return editTo({ ...backdrop, overrides: [...others, ...typed.overrides] })
  }

  // The path as key keeps a field mounted while its text changes.
  return texts.map(({ path, value }, index) => (
    <BackdropText
      key={path}
      host={host}
      label={
        texts.length === 1
          ? t('background_panel.motion.text')
          : t('background_panel.motion.text_numbered', { index: index + 1 })
      }
      value={value}
      edit={(typed) => retype(index, typed)}
    />
  ))
}

function BackdropText({ label, ...editing }: EditingProps<string> & { label: string }) {
  // The live value covers the saved one while it is defined; leaving the field settles the edit.
  const live = useLiveEdit(editing)
  return (
    <FormField>
      <FieldLabel className="text-caption text-on-surface-muted">{label}</FieldLabel>
      <Textarea
        rows={2}
        value={live.shown ?? editing.value}
        onChange={({ target }) => live.change(target.value, target.value)}
        onBlur={live.settle}
      />
    </FormField>
  )
}
