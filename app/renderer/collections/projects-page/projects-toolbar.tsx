import {
  LayoutGridIcon,
  ListFilterIcon,
  ListIcon,
  SearchIcon,
  SlidersHorizontalIcon,
} from 'lucide-react'
import type { ReactElement, ReactNode } from 'react'
import { useTranslation } from 'react-i18next'

import {
  Button,
  DropdownMenu,
  DropdownMenuContent,
  DropdownMenuSeparator,
  DropdownMenuTrigger,
  InputGroup,
  TextField,
} from '../../design-system/index.ts'
import { MenuChoice } from './menu-choice.tsx'
import type { Kind } from './projects-filter.ts'
import type { ProjectsQueryState } from './use-projects-query-state.ts'

const KIND_LABELS = { all: 'any_kind', clips: 'clips', edited: 'edited' } as const
const DATE_LABELS = {
  all: 'any_date',
  '24h': 'last_24h',
  '7d': 'last_7d',
  '30d': 'last_30d',
} as const
const SORT_LABELS = {
  edited_desc: 'last_edited',
  name_asc: 'name_asc',
  name_desc: 'name_desc',
} as const
const VIEW_LABELS = { list: 'list', grid: 'grid' } as const
const VIEW_ICONS = { list: <ListIcon />, grid: <LayoutGridIcon /> }

export type ProjectsToolbarProps = {
  filters: ProjectsQueryState
  kind: Kind
  onKindChange: (kind: Kind) => void
}

export function ProjectsToolbar({ filters, kind, onKindChange }: ProjectsToolbarProps) {
  const { t } = useTranslation('workspace', { keyPrefix: 'projects' })
  const { search, setSearch, date, setDate, sort, setSort, view, setView } = filters
  const isFiltering = kind !== 'all' || date !== 'all'
  return (
    <div className="flex items-center gap-2">
      <InputGroup
        className="min-w-0 flex-1"
        leadingIcon={<SearchIcon />}
        onClear={search ? () => setSearch('') : undefined}
        clearLabel={t('clear_search')}
      >
        <TextField
          inputSize="sm"
          aria-label={t('search')}
          placeholder={t('search')}
          value={search}
          onValueChange={setSearch}
        />
      </InputGroup>
      <ToolbarMenu icon={<ListFilterIcon />} label={t('filter')} isInUse={isFiltering}>
        <MenuChoice
          label={t('filters.kind')}
          options={KIND_LABELS}
          optionLabel={(key) => t(`filters.${key}`)}
          value={kind}
          onChange={onKindChange}
        />
        <DropdownMenuSeparator />
        <MenuChoice
          label={t('filters.date')}
          options={DATE_LABELS}
          optionLabel={(key) => t(`filters.${key}`)}
          value={date}
          onChange={setDate}
        />
      </ToolbarMenu>
      <ToolbarMenu icon={<SlidersHorizontalIcon />} label={t('view_label')}>
        <MenuChoice
          isSwitch
          label={t('view_label')}
          options={VIEW_LABELS}
          optionLabel={(key) => t(`view.${key}`)}
          icons={VIEW_ICONS}
          value={view}
          onChange={setView}
        />
        <DropdownMenuSeparator />
        <MenuChoice
          label={t('view.sort')}
          options={SORT_LABELS}
          optionLabel={(key) => t(`view.${key}`)}
          value={sort}
          onChange={setSort}
        />
      </ToolbarMenu>
    </div>
  )
}

type ToolbarMenuProps = {
  icon: ReactElement
  label: string
  isInUse?: boolean
  children: ReactNode
}

function ToolbarMenu({ icon, label, isInUse = false, children }: ToolbarMenuProps) {
  return (
    <DropdownMenu modal={false}>
      <DropdownMenuTrigger asChild>
        <Button variant="tinted" intent={isInUse ? 'main' : 'basic'} size="sm">
          {icon}
          <span className="max-sm:sr-only">{label}</span>
        </Button>
      </DropdownMenuTrigger>
      <DropdownMenuContent align="end" className="min-w-56">
        {children}
      </DropdownMenuContent>
    </DropdownMenu>
  )
}
