/*
 * Lays out the recorder's controls: switches for camera, microphone and screen, two popovers for
 * layout and background, and a switch for the prompter. It holds no recording state itself; it
 * reads everything from the recording context and calls back into it. Sources are handled through
 * rec, while the look of the recording comes from the other values of the context. The small
 * components below give these controls a common shape.
 */
import {
  ChevronUpIcon,
  LayoutDashboardIcon,
  MicIcon,
  MicOffIcon,
  MonitorIcon,
  ScreenShareIcon,
  ScrollTextIcon,
  VideoIcon,
  VideoOffIcon,
  WallpaperIcon,
} from 'lucide-react'
import type { ComponentProps, ReactNode } from 'react'
import { useTranslation } from 'react-i18next'

import {
  DropdownMenu,
  DropdownMenuContent,
  DropdownMenuRadioGroup,
  DropdownMenuRadioItem,
  DropdownMenuTrigger,
  Popover,
  PopoverContent,
  PopoverPortal,
  PopoverTrigger,
  useIsBelowDesktop,
} from '../../../design-system/index.ts'
import { useRecordingContext } from '../recording/index.ts'
import { BackgroundPicker } from './background-picker.tsx'
import { LayoutPicker } from './layout-picker.tsx'

/**
 * The layout picker counts as single source unless camera and screen are both on, so it does so
 * with the camera alone, with the screen alone and with neither. Flipping and the prompter pass a
 * function to their setters, so quick repeated clicks each toggle the latest value and not the one
 * from the last render.
 */
export function RecorderToolbar() {
  const { t } = useTranslation('studio', { keyPrefix: 'record_overlay' })
  const { rec, ...recording } = useRecordingContext()
  // Below the desktop width the screen button is not rendered at all.
  const isCompact = useIsBelowDesktop()
  return (
    <div className="flex items-start justify-center gap-1">
      <div className="relative">
        <ToolbarButton
          label={t('camera')}
          aria-pressed={rec.camVisible}
          onClick={() => void rec.toggleCam()}
        >
          {rec.camVisible ? <VideoIcon /> : <VideoOffIcon />}
        </ToolbarButton>
        <DeviceMenu
          label={t('select_camera')}
          devices={rec.cameras}
          selectedId={rec.selectedCameraId}
          onSelect={rec.switchCamera}
        />
      </div>
      <div className="relative">
        <ToolbarButton
          label={t('micro')}
          aria-pressed={rec.micActive}
          onClick={() => void rec.toggleMic()}
        >
          {rec.micActive ? <MicIcon /> : <MicOffIcon />}
        </ToolbarButton>
        <DeviceMenu
          label={t('select_micro')}
          devices={rec.mics}
          selectedId={rec.selectedMicId}
          onSelect={rec.switchMic}
        />
      </div>
      {!isCompact && (
        <ToolbarButton
          label={t('screen')}
          aria-pressed={rec.screenActive}
          onClick={() => void rec.toggleScreen()}
        >
          {rec.screenActive ? <ScreenShareIcon /> : <MonitorIcon />}
        </ToolbarButton>
      )}
      <span className="mx-3 mt-2 h-8 w-px bg-outline max-sm:hidden" />
      <ToolbarPopover label={t('layouts')} icon={<LayoutDashboardIcon />}>
        <LayoutPicker
          selectedLayout={recording.selectedLayout}
          onSelectLayout={recording.setSelectedLayout}
          onFlipHorizontal={() => recording.setSwapped((swapped) => !swapped)}
          singleSource={!(rec.camVisible && rec.screenActive)}
          orientation={recording.orientation}
        />
      </ToolbarPopover>
      <ToolbarPopover label={t('background')} icon={<WallpaperIcon />}>
        <BackgroundPicker
          background={recording.background}
          onBackgroundChange={recording.setBackground}
        />
      </ToolbarPopover>
      <ToolbarButton
        label={t('prompter')}
        aria-pressed={recording.prompterOpen}
        onClick={() => recording.setPrompterOpen((isOpen) => !isOpen)}
      >
        <ScrollTextIcon />
      </ToolbarButton>
    </div>
  )
}

/**
 * The label is the visible text and so also names the button. Other props are spread before
 * className, so a className from a caller has no effect, while handlers and ARIA attributes get
 * through. The icon's colours follow those attributes: aria-pressed for switches, aria-expanded
 * for popovers.
 */
function ToolbarButton({ label, children, ...rest }: ComponentProps<'button'> & { label: string }) {
  return (
    <button
      type="button"
      {...rest}
      className="group focus-ring flex min-w-19 cursor-pointer flex-col items-center gap-1.5 rounded-field p-1 text-caption font-medium text-on-surface-muted transition-colors hover:text-on-surface aria-pressed:text-on-surface"
    >
      <span className="grid size-10 place-items-center rounded-extra-large bg-wash/6 text-on-surface transition-colors group-hover:bg-wash/10 group-aria-expanded:bg-wash/14 group-aria-pressed:bg-main-container group-aria-pressed:text-on-main-container [&_svg]:size-4.5">
        {children}
      </span>
      {label}
    </button>
  )
}

/**
 * With asChild the trigger renders no button of its own but passes its props to ToolbarButton.
 * That works only because ToolbarButton spreads unknown props onto its button; without this the
 * popover would not open.
 */
function ToolbarPopover({
  label,
  icon,
  children,
}: {
  label: string
  icon: ReactNode
  children: ReactNode
}) {
  return (
    <Popover>
      <PopoverTrigger asChild>
        <ToolbarButton label={label}>{icon}</ToolbarButton>
      </PopoverTrigger>
      <PopoverPortal>
        <PopoverContent aria-label={label} side="top" sideOffset={12} inset className="max-w-none">
          {children}
        </PopoverContent>
      </PopoverPortal>
    </Popover>
  )
}

type DeviceMenuProps = {
  /**
   * Names the small arrow button, which has no text.
   */
  label: string
  devices: readonly MediaDeviceInfo[]
  selectedId: string | undefined
  /**
   * The result is ignored, so a function that returns a promise fits as well.
   */
  onSelect: (deviceId: string) => unknown
}

/**
 * A small arrow on the edge of a toolbar button that opens the list of devices. The empty default
 * keeps the radio group controlled while no device is selected; undefined would leave it to track
 * a choice of its own. Browsers give devices an empty label until access is granted, so the first
 * 20 characters of the id stand in for the name.
 */
function DeviceMenu({ label, devices, selectedId = '', onSelect }: DeviceMenuProps) {
  // Without devices there is nothing to choose, so the arrow goes too.
  if (devices.length === 0) return null
  return (
    <DropdownMenu>
      <DropdownMenuTrigger
        aria-label={label}
        className="focus-ring absolute -top-0.5 left-1/2 ml-2.5 grid size-4.5 cursor-pointer place-items-center rounded-full bg-surface text-on-surface-muted ring-1 ring-outline hover:text-on-surface"
      >
        <ChevronUpIcon className="size-3.25" />
      </DropdownMenuTrigger>
      <DropdownMenuContent side="top" align="start" className="max-w-96 min-w-55">
        <DropdownMenuRadioGroup value={selectedId} onValueChange={onSelect}>
          {devices.map(({ deviceId, label: name }) => (
            <DropdownMenuRadioItem key={deviceId} value={deviceId}>
              <span className="truncate">{name || deviceId.slice(0, 20)}</span>
            </DropdownMenuRadioItem>
          ))}
        </DropdownMenuRadioGroup>
      </DropdownMenuContent>
    </DropdownMenu>
  )
}
