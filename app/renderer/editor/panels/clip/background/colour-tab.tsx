/*
 * Lets the user set a plain colour by picker, hex field or swatch. The picker edits live, while a
 * complete hex code and a swatch go through choose. The hex field also handles the undo and redo
 * keys itself: two sets of document snapshots record which steps came from typing, so the keys in
 * this field leave other edits alone.
 */
import type { Backdrop, EditorDocument } from '@kavrix/editor-document'
import { type KeyboardEvent, useState } from 'react'
import { flushSync } from 'react-dom'
import { useTranslation } from 'react-i18next'

import { COLOR_SWATCHES, ColorPicker, TextField } from '../../../../design-system/index.ts'
import { historyKeyOf } from '../../../canvas/interaction/index.ts'
import { pickerColourOf, useLiveEdit } from '../../../inspector/index.ts'
import { PanelSection, TILE_RING } from '../../parts/index.ts'
import type { BackgroundChoice } from './background-choice.ts'

/**
 * Counts rows of the swatch table, not single swatches.
 */
const collapsedSwatchRows = 4

/**
 * Lower case throughout, so that the comparisons with the current colour hold.
 */
const paintOf = (colour: string): Backdrop => ({ kind: 'paint', paint: colour.toLowerCase() })

type ColourTabProps = BackgroundChoice & {
  showsAll: boolean
  onShowAll: (showsAll: boolean) => void
}

export function ColourBackgroundsTab(props: ColourTabProps) {
  const { host, current, editTo, choose, showsAll, onShowAll } = props
  const { t } = useTranslation('editor')
  const store = host.editor?.store
  const paint = current?.kind === 'paint' ? current.paint : undefined
  // Gradients, media and a missing backdrop all give an empty string, which marks no swatch as
  // pressed.
  const colour = typeof paint === 'string' ? paint.toLowerCase() : ''
  const live = useLiveEdit({ host, value: colour, edit: (picked) => editTo(paintOf(picked)) })
  // Unfinished digits with the colour they were typed over. Once the shown colour differs from it,
  // they no longer count and the field shows the colour again.
  const [typed, setTyped] = useState<{ over: string; digits: string }>()
  const [ownEdits] = useState(() => new WeakSet<EditorDocument>())
  const [takenBack] = useState(() => new WeakSet<EditorDocument>())
  const edited = pickerColourOf(live.shown ?? colour)
  const hasTyped = typed?.over === edited

  function type(text: string): void {
    const entered = text.replace('#', '')
    // The field is full: one more key must not shift the colour.
    if (entered.length === 7) return
    // Longer pasted text is cut: 'abcdef1234' gives 'abcdef', whereas '#12ab' stays an unfinished
    // '12ab'.
    const digits = entered.slice(0, 6)
    const isColour = /^[\da-f]{6}$/i.test(digits)
    setTyped(isColour ? undefined : { over: edited, digits })
    if (!isColour) return
    choose(paintOf(`#${digits}`))
    // Relies on choose having applied the plain colour by now, so that the store holds the
    // document which the typing made.
    if (store) ownEdits.add(store.getSnapshot().document)
  }

  /** The browser would type the colour from before, even where there was no background at all. */
  function travel(event: KeyboardEvent<HTMLInputElement>): void {
    const direction = historyKeyOf(event)
    if (!direction || !store) return
    event.preventDefault()
    const { document } = store.getSnapshot()
    // Renders at once, so the select call below marks the new text and not the old.
    flushSync(() => {
      if (direction === 'redo') {
        // Redo needs a document that was reached by undoing in this field, with no unfinished
        // digits in the way.
        if (!hasTyped && takenBack.has(document)) store.redo()
      } else if (hasTyped) {
        // Drops the digits alone: 'AB' typed over #112233 returns to 112233 and the project is
        // untouched.
        setTyped(undefined)
      } else if (ownEdits.has(document)) {
        store.undo()
        takenBack.add(store.getSnapshot().document)
      }
    })
    event.currentTarget.select()
  }

  return (
    <>
      <ColorPicker
        showInputs={false}
        className="w-full"
        value={edited}
        onChange={(picked) => live.change(picked, picked.toLowerCase())}
        onChangeComplete={live.settle}
      />
      <label className="flex items-center gap-3 text-caption font-medium text-on-surface-muted">
        {t('background_panel.color.hex')}
        <TextField
          className="h-8 rounded-large tabular-nums"
          spellCheck={false}
          autoComplete="off"
          value={(hasTyped ? typed.digits : edited.slice(1)).toUpperCase()}
          onValueChange={type}
          onKeyDown={travel}
          onFocus={({ currentTarget }) => currentTarget.select()}
        />
      </label>
      <PanelSection
        title={t('background_panel.color.all_colors')}
        seeAll={{
          label: t(`background_panel.color.${showsAll ? 'see_less' : 'see_all'}`),
          onClick: () => onShowAll(!showsAll),
        }}
      >
        <div className="grid grid-cols-9 gap-1.5">
          {COLOR_SWATCHES.slice(0, showsAll ? undefined : collapsedSwatchRows)
            .flat()
            .map((swatch) => (
              <button
                key={swatch}
                type="button"
                aria-label={swatch}
                title={swatch}
                aria-pressed={swatch === colour}
                className={`${TILE_RING} aspect-square rounded-medium border border-on-surface/12`}
                style={{ backgroundColor: swatch }}
                onClick={() => choose(paintOf(swatch))}
              />
            ))}
        </div>
      </PanelSection>
    </>
  )
}
