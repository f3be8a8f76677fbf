/*
 * Sizes the preview canvas and stacks what belongs to it: the voice-over stage and layout
 * boundaries inside the picture, and the settings bar, notices and error line floating over the
 * area. Room, zoom and pan arrive through `view`, whose handlers sit on the root element, so a
 * gesture that starts beside the picture counts too. From these comes one scale, which the picture
 * box, the stage and its two overlays share, so that they stay aligned. In framing mode the source
 * editor stands beside the picture, and a given height replaces zoom and pan.
 */
import type { EditorDocumentStore } from '@kavrix/editor-document'
import type { ReactNode, Ref } from 'react'
import { useTranslation } from 'react-i18next'

import { cn } from '../../../design-system/index.ts'
import { CanvasStage } from '../../canvas/index.ts'
import { FRAMING_GAP, FramingSourceEditor, LayoutBoundaries } from '../../framing/index.ts'
import type { HostedEditor } from '../../host/index.ts'
import { SettingsBar } from '../../settings-bar/index.ts'
import { VoiceOverStage } from '../../voice-over/index.ts'
import { ErrorLine } from './preview-messages.tsx'
import { CANVAS_MARGIN, type CanvasView } from './use-canvas-view.ts'

type PreviewAreaProps = HostedEditor & {
  ref: Ref<HTMLElement>
  canvasRef: Ref<HTMLCanvasElement>
  store: EditorDocumentStore
  view: CanvasView
  /** Of the picture while it stands beside its source; 0 outside that mode. */
  framingHeight: number
  actionError: string | undefined
  notices: ReactNode
}

/**
 * The boxes for notices and errors cover parts of the canvas but let the pointer through, so
 * presses there still reach what lies below. The error banner turns pointer events back on for
 * itself, since it has a button and selectable text.
 */
export function PreviewArea({
  ref,
  canvasRef,
  host,
  store,
  view,
  framingHeight,
  ...props
}: PreviewAreaProps) {
  const { t } = useTranslation('native-editor')
  const { display } = host.project
  const isFraming = framingHeight > 0
  // The smaller ratio lets the whole picture fit. A 1920×1080 project in a room of 960×600 gives
  // 0.5 and about 0.56, so 0.5; at zoom 0.85 the scale is 0.425 and the box 816×459. Until the
  // room is measured it is 0×0, and so is the picture.
  const fit = Math.min(view.size.width / display.width, view.size.height / display.height)
  // In framing mode the height alone decides: 540 for a 1080 high project gives 0.5, and the width
  // follows from the same scale.
  const scale = isFraming ? framingHeight / display.height : fit * view.zoom
  return (
    <main
      ref={ref}
      className={cn(
        'toasts-within relative isolate size-full overflow-clip bg-wash/5 dark:bg-black/35',
        view.isPanning && 'cursor-grabbing',
      )}
      {...view.handlers}
    >
      {/* A translation to the middle would end between two pixels, and blur the picture. */}
      <div
        className="absolute inset-0 flex items-center justify-center"
        style={{
          gap: FRAMING_GAP,
          paddingTop: CANVAS_MARGIN.top,
          paddingBottom: CANVAS_MARGIN.bottom,
        }}
      >
        {isFraming && <FramingSourceEditor host={host} height={framingHeight} store={store} />}
        <div
          className="relative shrink-0 bg-black shadow-medium ring-1 ring-outline"
          style={{
            width: display.width * scale,
            height: display.height * scale,
            translate: isFraming ? undefined : `${view.pan.x}px ${view.pan.y}px`,
          }}
        >
          <CanvasStage
            host={host}
            store={store}
            scale={scale}
            canvasRef={canvasRef}
            label={t('preview')}
            processing={props.processing}
            editingText={props.editingText}
            onEditTextEnd={props.endTextEditing}
          >
            <VoiceOverStage
              host={host}
              width={display.width * scale}
              height={display.height * scale}
            />
            <LayoutBoundaries host={host} scale={scale} />
          </CanvasStage>
          {isFraming && (
            <span className="pointer-events-none absolute right-2 bottom-2 rounded-medium bg-black/60 px-2 py-1 text-small font-medium text-white">
              {t('framing_final_preview')}
            </span>
          )}
        </div>
      </div>
      {host.editor && <SettingsBar host={host} />}
      <div className="pointer-events-none absolute top-3 left-3 flex max-w-72 flex-col items-start gap-2">
        {props.notices}
      </div>
      <div className="pointer-events-none absolute inset-x-4 bottom-3 flex justify-center">
        <ErrorLine host={host} actionError={props.actionError} />
      </div>
    </main>
  )
}
