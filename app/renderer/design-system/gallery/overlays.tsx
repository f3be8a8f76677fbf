/*
 * Renders overlays that are open from the start, so that they can be looked at without a click.
 * Dialogs, sheet and menus get a fixed `open` that nothing here ever changes. Toasts work
 * differently: an effect hands them to the toast functions, a `Toaster` displays them, and the
 * effect's cleanup takes them back when the page goes.
 */
import { CopyIcon, FolderInputIcon, PencilIcon, Trash2Icon } from 'lucide-react'
import { type ReactNode, useEffect } from 'react'

import { DateTimePicker } from '../date-time-picker/index.ts'
import {
  BottomSheet,
  Button,
  CloseButton,
  Dialog,
  DialogBody,
  DialogContent,
  DialogDescription,
  DialogFooter,
  DialogHeader,
  DialogOverlay,
  DialogPortal,
  DialogTitle,
  dismissToast,
  DropdownMenu,
  DropdownMenuCheckItem,
  DropdownMenuContent,
  DropdownMenuItem,
  DropdownMenuLabel,
  DropdownMenuPortal,
  DropdownMenuRadioGroup,
  DropdownMenuRadioItem,
  DropdownMenuSeparator,
  DropdownMenuSub,
  DropdownMenuSubContent,
  DropdownMenuSubTrigger,
  DropdownMenuTrigger,
  HoverCard,
  HoverCardContent,
  HoverCardTrigger,
  Popover,
  PopoverCloseButton,
  PopoverContent,
  PopoverPortal,
  PopoverTrigger,
  showProgressToast,
  showToast,
  StatusDialogModal,
  TextField,
  Toaster,
  Tooltip,
  TooltipContent,
  TooltipTrigger,
} from '../index.ts'

/**
 * A handler without effect: a button that calls it can be pressed and the example stays as it is.
 */
const ignore = () => {}

/**
 * There is no `onOpenChange`, so neither Cancel nor the close button has any state to change. The
 * field has only a `defaultValue` and can be typed in; its text starts with 18 characters against
 * a `counterMax` of 50.
 */
export function OpenDialog() {
  return (
    <Dialog open>
      <DialogPortal>
        <DialogOverlay />
        <DialogContent size="sm">
          <DialogHeader isCentered={false}>
            <DialogTitle>Rename the project</DialogTitle>
            <DialogDescription>Everyone you share it with sees the new name.</DialogDescription>
          </DialogHeader>
          <DialogBody inset>
            <TextField aria-label="Name" defaultValue="Interview with Ana" counterMax={50} />
          </DialogBody>
          <DialogFooter>
            <Button variant="tinted" intent="basic">
              Cancel
            </Button>
            <Button>Save</Button>
          </DialogFooter>
          <CloseButton aria-label="Close" />
        </DialogContent>
      </DialogPortal>
    </Dialog>
  )
}

/**
 * Unlike the dialog above, this one is a single component that gets its texts as props, the label
 * of the close button included.
 */
export function OpenStatusDialog() {
  return (
    <StatusDialogModal
      open
      status="danger"
      title="Delete this project?"
      description="Its clips and drafts are deleted with it. This cannot be undone."
      confirmLabel="Delete"
      cancelLabel="Cancel"
      closeLabel="Close"
      onConfirm={ignore}
    />
  )
}

/**
 * A request to close ends in `ignore`, and `open` stays true, so the sheet remains. The gallery
 * lists this page with a width of 390.
 */
export function OpenSheet() {
  return (
    <BottomSheet open onOpenChange={ignore} title="Project">
      <div className="flex flex-col gap-3 p-6 pt-2">
        <p className="text-headline-2">Interview with Ana</p>
        <Button variant="tinted" intent="basic">
          Rename
        </Button>
        <Button variant="tinted" intent="danger">
          Delete
        </Button>
      </div>
    </BottomSheet>
  )
}

/**
 * Takes its content out of the flow, so that the triggers do not push one another about. The
 * caller names the two edges in `className`; the offsets count from the nearest positioned
 * ancestor, or from the page if there is none.
 */
function Corner({ className, children }: { className: string; children: ReactNode }) {
  return <div className={`absolute ${className}`}>{children}</div>
}

/**
 * Several overlays are open at once, so none may claim the page for itself. `modal={false}` keeps
 * the menu from blocking what lies outside it, and `initialFocus={false}` keeps the popover from
 * taking the focus as it opens. The submenu's content is wrapped in a `DropdownMenuPortal` because
 * it brings none, whereas `DropdownMenuContent` does. The chosen radio item and the ticked row
 * have fixed values and no handlers.
 */
export function OpenMenus() {
  return (
    <>
      <Corner className="top-8 left-8">
        <DropdownMenu open modal={false}>
          <DropdownMenuTrigger asChild>
            <Button variant="tinted" intent="basic" size="sm">
              Project
            </Button>
          </DropdownMenuTrigger>
          <DropdownMenuContent className="w-60">
            <DropdownMenuLabel>Interview with Ana</DropdownMenuLabel>
            <DropdownMenuItem>
              <PencilIcon />
              Rename
            </DropdownMenuItem>
            <DropdownMenuItem disabled>
              <CopyIcon />
              Duplicate
            </DropdownMenuItem>
            <DropdownMenuSub open>
              <DropdownMenuSubTrigger>
                <FolderInputIcon />
                Move to
              </DropdownMenuSubTrigger>
              <DropdownMenuPortal>
                <DropdownMenuSubContent>
                  <DropdownMenuRadioGroup value="podcasts">
                    <DropdownMenuRadioItem value="podcasts">Podcasts</DropdownMenuRadioItem>
                    <DropdownMenuRadioItem value="talks">Talks</DropdownMenuRadioItem>
                  </DropdownMenuRadioGroup>
                </DropdownMenuSubContent>
              </DropdownMenuPortal>
            </DropdownMenuSub>
            <DropdownMenuCheckItem checked>Keep at the top</DropdownMenuCheckItem>
            <DropdownMenuSeparator />
            <DropdownMenuItem className="text-error">
              <Trash2Icon />
              Delete
            </DropdownMenuItem>
          </DropdownMenuContent>
        </DropdownMenu>
      </Corner>
      <Corner className="top-8 right-72">
        <Popover open>
          <PopoverTrigger asChild>
            <Button variant="tinted" intent="basic" size="sm">
              Popover
            </Button>
          </PopoverTrigger>
          <PopoverPortal>
            <PopoverContent initialFocus={false}>
              <p className="text-body-2">Clips are kept for thirty days after you delete them.</p>
              <PopoverCloseButton aria-label="Close" />
            </PopoverContent>
          </PopoverPortal>
        </Popover>
      </Corner>
      <Corner className="bottom-16 left-8">
        <HoverCard open>
          <HoverCardTrigger>
            <a href="#projects" className="text-body-2">
              Hover card
            </a>
          </HoverCardTrigger>
          <HoverCardContent side="right" align="start" className="text-body-2">
            Interview with Ana
          </HoverCardContent>
        </HoverCard>
      </Corner>
      <Corner className="right-72 bottom-40">
        <Tooltip open>
          <TooltipTrigger asChild>
            <Button variant="tinted" intent="basic" size="sm">
              Tooltip
            </Button>
          </TooltipTrigger>
          <TooltipContent>Split at the playhead</TooltipContent>
        </Tooltip>
      </Corner>
    </>
  )
}

/**
 * The value is written out and not taken from the clock, so the chosen day and time are the same
 * on every run. `onChange` is ignored, so a pick does not alter it.
 */
export function OpenDatePicker() {
  return (
    <div className="absolute bottom-8 left-72 w-72">
      <DateTimePicker value="2026-03-07T14:05:00" minDate={null} onChange={ignore} />
    </div>
  )
}

export function ShownToasts() {
  // React runs the effects of children first, so those of the `Toaster` below have run by the time
  // the toasts are added. The empty dependency list adds them once per mount and not at each
  // render.
  useEffect(() => {
    // An infinite duration keeps a toast from running out while the page is looked at. The
    // returned values are kept because the cleanup needs them to dismiss these same toasts.
    const shown = [
      showToast({ title: 'Link copied' }, { duration: Infinity }),
      showToast(
        { status: 'success', title: 'Clip published', action: { label: 'Open', onClick: ignore } },
        { duration: Infinity },
      ),
    ]
    // This one is named by the caller, so its id, `export`, is already known and is simply
    // repeated in the cleanup. The label and the number are separate props and have to be kept in
    // step by hand.
    showProgressToast({ id: 'export', title: 'Exporting', statusLabel: '40 %', progress: 40 })
    // The toasts are not part of this component's own output, so unmounting would not dismiss them
    // by itself. `forEach` also passes an index and the list, so `dismissToast` must go by its
    // first argument alone.
    return () => [...shown, 'export'].forEach(dismissToast)
  }, [])
  return <Toaster expand />
}
