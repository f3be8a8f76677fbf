/*
 * Draws tabs, toasts and the controls for colours, files and comparison as titled sections of one
 * page. The toasts are the bare components laid out in a grid, with no toaster to place or remove
 * them, and come from their own modules and not from the kit's index. Handlers do nothing and
 * controlled values are fixed, while parts that get only a default value can still be switched.
 */
import { TypeIcon, UploadIcon } from 'lucide-react'

import {
  BeforeAfterSlider,
  COLOR_SWATCHES,
  ColorPicker,
  FileDropArea,
  FilePickButton,
  GRADIENT_PRESETS,
  gradientCss,
  TabList,
  Tabs,
  TabsContent,
  TabsList,
  TabsTrigger,
} from '../index.ts'
import { ProgressToast } from '../toast/progress-toast.tsx'
import { StatusToast } from '../toast/status-toast.tsx'
import { Sheet } from './sheet.tsx'

/**
 * `as const` keeps the entries as literal types; without it they would widen to `string` and no
 * longer name particular intents. The list is written by hand, so an intent that is added to
 * `Tabs` shows up here only once it is entered too. Each entry also serves as the React key and as
 * the caption under its tabs, so none may occur twice.
 */
const TAB_INTENTS = [
  'main',
  'basic',
  'surface',
  'neutral',
  'segmented',
  'main-gradient',
  'secondary-gradient',
  'terciary-gradient',
  'agent-gradient',
] as const

/**
 * Shared by the toasts that need a button but no particular label.
 */
const act = { label: 'Open', onClick: () => {} }

export function Panels() {
  // The `Tabs` hold their own state and start at `clips`; only that tab has content, so choosing
  // the other one leaves the caption's place empty. `TabList` is controlled: its `value` stays
  // `text` whatever is clicked. The swatches come in nested lists, which `flat` joins into one for
  // a grid nine across, and the colour itself is the key, so each may occur only once. `data:,` is
  // a valid address with empty content, so the slider shows its frame, handle and labels without
  // loading a picture.
  return (
    <>
      <Sheet title="Tabs">
        <div className="flex flex-wrap gap-4">
          {TAB_INTENTS.map((intent) => (
            <Tabs key={intent} intent={intent} size="sm" defaultValue="clips">
              <TabsList>
                <TabsTrigger value="clips">Clips</TabsTrigger>
                <TabsTrigger value="video">Full video</TabsTrigger>
                <TabsTrigger value="off" disabled>
                  Off
                </TabsTrigger>
              </TabsList>
              <TabsContent value="clips" className="text-caption">
                {intent}
              </TabsContent>
            </Tabs>
          ))}
          <Tabs shape="pill" defaultValue="clips">
            <TabsList>
              <TabsTrigger value="clips">Clips</TabsTrigger>
              <TabsTrigger value="video">Full video</TabsTrigger>
            </TabsList>
          </Tabs>
        </div>
        <TabList
          ariaLabel="Panel"
          value="text"
          onChange={() => {}}
          tabs={[
            {
              value: 'text',
              label: (
                <>
                  <TypeIcon />
                  Text
                </>
              ),
            },
            { value: 'media', label: 'Media' },
            { value: 'effects', label: 'Effects' },
          ]}
        />
      </Sheet>
      <Sheet title="Toasts">
        <div className="grid grid-cols-3 items-start gap-4">
          <StatusToast status="success" title="Clip published" action={act} />
          <StatusToast
            status="error"
            title="The clip could not be published"
            description="The platform did not answer. Try again in a moment."
            action={{ label: 'Try again', onClick: () => {} }}
            secondaryAction={{ label: 'Later', onClick: () => {} }}
          />
          <StatusToast title="Link copied" />
          <StatusToast status="alert" title="Few credits left" description="12 of 300" />
          <StatusToast status="info" title="A new version is ready" action={act} />
          <ProgressToast id="a" title="Exporting" statusLabel="40 %" progress={40} />
          <ProgressToast id="b" title="Uploading interview.mp4" hint="Keep the window open." />
          <ProgressToast id="c" title="Exported" status="success" statusLabel="00:42" />
          <ProgressToast id="d" title="Export failed" status="error" />
        </div>
      </Sheet>
      <Sheet title="Colours, files, comparison">
        <div className="grid grid-cols-[auto_1fr_1fr_160px] items-start gap-6">
          <ColorPicker value="#6A3DE8" onChange={() => {}} />
          <div className="flex flex-col gap-3">
            <div className="grid w-fit grid-cols-9 gap-1">
              {COLOR_SWATCHES.flat().map((color) => (
                <span
                  key={color}
                  className="size-5 rounded-medium border border-outline"
                  style={{ background: color }}
                />
              ))}
            </div>
            <div className="flex gap-1">
              {GRADIENT_PRESETS.map((preset) => (
                <span
                  key={preset.id}
                  className="size-6 rounded-medium"
                  style={{ background: gradientCss(preset) }}
                />
              ))}
            </div>
          </div>
          <div className="flex flex-col gap-3">
            <FileDropArea title="Drop a video here" />
            <FilePickButton size="sm" className="self-start">
              <UploadIcon />
              Choose a file
            </FilePickButton>
          </div>
          <BeforeAfterSlider
            beforeSrc="data:,"
            afterSrc="data:,"
            beforeLabel="Before"
            afterLabel="After"
            sliderLabel="Compare"
            isCompact
          />
        </div>
      </Sheet>
    </>
  )
}
