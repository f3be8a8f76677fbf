/*
 * Lets the user pick a background from three tabs: a preset gradient, a plain colour or an
 * uploaded picture. The caller owns the choice: the tabs get the same props, read the current
 * background from them and hand a new one to onBackgroundChange, so a click shows as selected only
 * after the caller passes it back. An uploaded file is decoded first and then travels as an object
 * URL. Removing the background is also a choice, made by reporting NO_BACKGROUND.
 */
import { ImageUpIcon } from 'lucide-react'
import { useState } from 'react'
import { useDropzone } from 'react-dropzone'
import { useTranslation } from 'react-i18next'

import {
  Button,
  cn,
  COLOR_SWATCHES,
  ColorPicker,
  GRADIENT_PRESETS,
  gradientCss,
  showToast,
  Tabs,
  TabsContent,
  TabsList,
  TabsTrigger,
} from '../../../design-system/index.ts'
import { NO_BACKGROUND, type RecorderBackground } from '../recorder/index.ts'

/**
 * Narrows the file input only. The dropzone hook gets no accept option, so choose judges a dropped
 * file by its own test.
 */
const BACKGROUND_IMAGE_TYPES = 'image/jpeg,image/jpg,image/png'

/**
 * The ring hangs on aria-pressed, so the mark on screen and the state told to assistive technology
 * cannot differ.
 */
const SWATCH =
  'focus-ring cursor-pointer border border-on-surface/12 bg-origin-border ring-main ring-offset-surface aria-pressed:ring-2 aria-pressed:ring-offset-2'

/**
 * Each type is also a type of RecorderBackground, which lets the picker open on the tab of the
 * current background.
 */
const TABS = [
  { type: 'gradient', label: 'bg_textures', Tab: TextureTab },
  { type: 'color', label: 'bg_color', Tab: ColourTab },
  { type: 'image', label: 'bg_upload', Tab: UploadBackgroundTab },
] as const

type BackgroundProps = {
  background: RecorderBackground
  onBackgroundChange: (background: RecorderBackground) => void
}

export function BackgroundPicker(props: BackgroundProps) {
  const { t } = useTranslation('studio', { keyPrefix: 'record_overlay' })
  const { background } = props
  // Kept from the first render, so later choices leave the opening tab alone, even a removal,
  // which turns the type into a colour.
  const [firstTab] = useState(background.type)
  // No background is itself a colour, so the type alone does not decide. A gradient or picture
  // counts as custom at once, a colour only if its value differs from that of NO_BACKGROUND.
  const isCustom = background.type !== 'color' || background.value !== NO_BACKGROUND.value
  return (
    <Tabs defaultValue={firstTab} size="sm" className="flex w-85 flex-col gap-0">
      <TabsList className="m-3 mb-0 flex w-79 *:flex-1">
        {TABS.map(({ type, label }) => (
          <TabsTrigger key={type} value={type}>
            {t(label)}
          </TabsTrigger>
        ))}
      </TabsList>
      {TABS.map(({ type, Tab }) => (
        <TabsContent key={type} value={type}>
          <div className="flex h-110 max-h-[calc(100dvh-200px)] flex-col">
            <div className="min-h-0 flex-1 overflow-y-auto p-3 [scrollbar-width:none]">
              <Tab {...props} />
            </div>
            {/* Below the choices, which would otherwise move away under the pointer. */}
            {isCustom && (
              <Button
                size="sm"
                variant="tinted"
                intent="basic"
                className="m-3 mt-2"
                onClick={() => props.onBackgroundChange(NO_BACKGROUND)}
              >
                {t('bg_remove')}
              </Button>
            )}
          </div>
        </TabsContent>
      ))}
    </Tabs>
  )
}

/**
 * A gradient is reported by its position in GRADIENT_PRESETS, not by its id, so reordering the
 * presets changes what an index already chosen refers to. Labels count from one: index 0 is read
 * out as number 1.
 */
function TextureTab({ background, onBackgroundChange }: BackgroundProps) {
  const { t } = useTranslation('studio')
  return (
    <div className="grid grid-cols-2 gap-2.5">
      {GRADIENT_PRESETS.map((preset, index) => (
        <button
          key={preset.id}
          type="button"
          aria-label={t('record_overlay.bg_texture_label', { number: index + 1 })}
          aria-pressed={background.type === 'gradient' && background.index === index}
          className={cn(SWATCH, 'h-25.5 rounded-field')}
          style={{ backgroundImage: gradientCss(preset) }}
          onClick={() => onBackgroundChange({ type: 'gradient', index })}
        />
      ))}
    </div>
  )
}

function ColourTab({ background, onBackgroundChange }: BackgroundProps) {
  const { t } = useTranslation('studio')
  // Undefined for a gradient or picture: then no swatch is pressed and the colour picker falls
  // back to the value of NO_BACKGROUND.
  const current = background.type === 'color' ? background.value : undefined
  const choose = (value: string) => onBackgroundChange({ type: 'color', value })
  return (
    <div className="flex flex-col gap-2">
      <ColorPicker
        className="w-full"
        showInputs={false}
        value={current ?? NO_BACKGROUND.value}
        onChange={choose}
      />
      <h2 className="mt-2 text-caption-highlight">{t('record_overlay.bg_all_colors')}</h2>
      {COLOR_SWATCHES.map((row) => (
        <div key={row.join()} className="flex justify-between">
          {row.map((colour) => (
            <button
              key={colour}
              type="button"
              aria-label={colour}
              aria-pressed={colour.toLowerCase() === current?.toLowerCase()}
              className={cn(SWATCH, 'size-8 rounded-large')}
              style={{ backgroundColor: colour }}
              onClick={() => choose(colour)}
            />
          ))}
        </div>
      ))}
    </div>
  )
}

function UploadBackgroundTab({ background, onBackgroundChange }: BackgroundProps) {
  const { t } = useTranslation('studio', { keyPrefix: 'record_overlay' })

  // Takes the first file only. An empty drop or a file whose type is not an image ends here
  // without a message.
  async function choose([file]: File[]): Promise<void> {
    if (!file?.type.startsWith('image/')) return
    const url = URL.createObjectURL(file)
    try {
      // A file can call itself an image and still be unreadable. Decoding rejects in that case, so
      // the background is reported only once the picture is known to load.
      await Object.assign(new Image(), { src: url }).decode()
      onBackgroundChange({ type: 'image', url })
    } catch {
      // The URL is released only on failure; after a success the background still refers to it.
      URL.revokeObjectURL(url)
      showToast({ title: t('bg_unreadable'), status: 'error' })
    }
  }

  // The area takes drops but no clicks or keys of its own. The button inside calls open, and
  // without noClick its click would also reach the area around it.
  const { getRootProps, getInputProps, isDragActive, open } = useDropzone({
    noClick: true,
    noKeyboard: true,
    noDragEventsBubbling: true,
    onDrop: (files) => void choose(files),
  })
  // Also narrows the type, which is what allows background.url to be read below.
  const hasPicture = background.type === 'image'
  return (
    <div
      {...getRootProps()}
      className={cn(
        'relative isolate flex h-full flex-col items-center justify-center gap-1 overflow-clip rounded-extra-large border border-dashed border-outline-high text-center transition-colors',
        isDragActive && 'border-main bg-main-container',
      )}
    >
      <input {...getInputProps({ accept: BACKGROUND_IMAGE_TYPES, multiple: false })} />
      {hasPicture && (
        <img src={background.url} alt="" className="absolute inset-0 -z-1 size-full object-cover" />
      )}
      <Button size="sm" intent={hasPicture ? 'overlay' : 'main'} onClick={open}>
        <ImageUpIcon />
        {t(hasPicture ? 'bg_change' : 'bg_upload_btn')}
      </Button>
      {!hasPicture && (
        <>
          <p className="mt-2 text-body-2 font-medium">{t('bg_drag_drop')}</p>
          <p className="text-caption text-on-surface-muted">{t('bg_supported_formats')}</p>
        </>
      )}
    </div>
  )
}
