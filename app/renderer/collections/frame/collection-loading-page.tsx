import { Skeleton, useIsBelowDesktop } from '../../design-system/index.ts'
import { useWorkspacePanels } from '../../shell/panels/index.ts'
import { MainArea, MainHeader, StageFrame, WorkspaceFrame } from './workspace-frame.tsx'

const CARDS = ['first', 'second', 'third', 'fourth']

export function CollectionLoadingPage() {
  const { isChatHidden, chatWidth } = useWorkspacePanels()
  const isNarrow = useIsBelowDesktop()
  return (
    <WorkspaceFrame aria-busy data-testid="collection-loading">
      {(isNarrow || !isChatHidden) && (
        <div className="shrink-0 px-3" style={{ width: isNarrow ? '100%' : chatWidth }}>
          <div className="mb-11 flex h-14 items-center justify-between gap-3">
            <Skeleton className="h-10 w-56 rounded-field" />
            <Skeleton className="size-8 rounded-field" />
          </div>
          {CARDS.map((key) => (
            <div key={key} className="mb-0.5 flex h-20 items-center gap-3 px-2">
              <Skeleton className="h-16 w-9 rounded-medium" />
              <div className="flex flex-1 flex-col gap-2.5">
                <Skeleton className="h-3.5 w-3/4 rounded-full" />
                <Skeleton className="h-3 w-1/3 rounded-full" />
              </div>
            </div>
          ))}
        </div>
      )}
      {!isNarrow && (
        <MainArea>
          <MainHeader>
            <Skeleton className="ml-1 h-4 w-52 rounded-full" />
          </MainHeader>
          <StageFrame>
            <div className="flex flex-1 justify-center pt-5 pr-20 pb-24">
              <Skeleton className="aspect-9/16 h-full rounded-extra-large" />
            </div>
          </StageFrame>
        </MainArea>
      )}
    </WorkspaceFrame>
  )
}
