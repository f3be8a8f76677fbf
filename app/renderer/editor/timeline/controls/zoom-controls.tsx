/*
 * Offers a slider with step buttons for the timeline's zoom and a select of percentages for the
 * canvas. Both derive what they show from the zoom they are given and report a change through
 * onZoom, so nothing moves until the owner passes the new value back. The timeline's zoom goes
 * through the slider conversions and their bounds, while the canvas zoom is a plain factor.
 */
import { ZoomInIcon, ZoomOutIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import { Select, Slider, SliderThumb, SliderTrack } from '../../../design-system/index.ts'
import {
  sliderFromZoom,
  type TimelineZoom,
  type ZoomBounds,
  zoomFromSlider,
  zoomSliderStep,
} from '../time/index.ts'
import { ControlButton } from './control-button.tsx'

const CANVAS_PERCENTAGES = [25, 50, 75, 100, 150, 200, 300, 400]
const CANVAS_ITEMS = CANVAS_PERCENTAGES.map((each) => ({ value: String(each), label: `${each}%` }))

export type TimelineZoomControlProps = {
  zoom: TimelineZoom
  zoomBounds: ZoomBounds
  onZoom: (zoom: TimelineZoom) => void
}

export function TimelineZoomControl({ zoom, zoomBounds, onZoom }: TimelineZoomControlProps) {
  const { t } = useTranslation('native-editor')
  // The slider counts from 0 to 100 and the conversions from 0 to 1, so a fraction of 0.42 stands
  // at 42. moveTo divides by 100 on the way back, for the slider and both buttons alike.
  const position = sliderFromZoom(zoom, zoomBounds) * 100
  const moveTo = (next: number) => onZoom(zoomFromSlider(next / 100, zoomBounds))
  return (
    <div className="flex items-center gap-1">
      <ControlButton
        label={t('controls.zoom_out')}
        onClick={() => moveTo(position - zoomSliderStep)}
      >
        <ZoomOutIcon />
      </ControlButton>
      <Slider
        aria-label={t('controls.zoom')}
        className="w-20"
        shape="rounded"
        step={zoomSliderStep}
        value={[position]}
        onValueChange={([next]) => moveTo(next!)}
        // The keys go back to the editor after a drag, and stay with whoever moves it by keyboard.
        onPointerUp={({ currentTarget }) => currentTarget.querySelector('input')?.blur()}
      >
        <SliderTrack />
        <SliderThumb className="size-3 border-main bg-main" />
      </Slider>
      <ControlButton
        label={t('controls.zoom_in')}
        onClick={() => moveTo(position + zoomSliderStep)}
      >
        <ZoomInIcon />
      </ControlButton>
    </div>
  )
}

export function CanvasZoomSelect(props: {
  zoom: number
  disabled: boolean
  onZoom: (factor: number) => void
}) {
  const { t } = useTranslation('native-editor')
  const distanceOf = (percentage: number) => Math.abs(percentage - Math.round(props.zoom * 100))
  // The canvas can have a zoom that is not in the list, and the select then shows the nearest
  // entry: 0.6 shows as 50%, which is 10 away while 75% is 15 away. In a tie the smaller one
  // stays, so 1.25 shows as 100%.
  const nearest = CANVAS_PERCENTAGES.reduce((best, each) =>
    distanceOf(each) < distanceOf(best) ? each : best,
  )
  return (
    <Select
      aria-label={t('controls.canvas_zoom')}
      className="h-7 w-19 gap-1 rounded-large px-2 text-caption tabular-nums shadow-none"
      items={CANVAS_ITEMS}
      value={String(nearest)}
      disabled={props.disabled}
      onChange={(value) => props.onZoom(Number(value) / 100)}
    />
  )
}
