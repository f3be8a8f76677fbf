/*
 * Loads an icon's Lottie file and draws its outlines as a single SVG path. The query caches the
 * whole file and the drawing is derived from it by `select`, so the icon swap can use the same
 * cache entry for the full data.
 */
import { staticAssetUrl } from '@kavrix/engine/configuration'
import { fieldOf, type JsonRecord, recordsOf } from '@kavrix/engine/lottie-document'
import { queryOptions, useQuery } from '@tanstack/react-query'

import { fetchMediaJson } from '../../../media-files.ts'

type Points = [number, number][]

export const iconFileQuery = (key: string) =>
  queryOptions({
    queryKey: ['social-icon', key],
    queryFn: () => fetchMediaJson(staticAssetUrl(`icons/${key}.json`)),
    staleTime: Infinity,
    retry: false,
  })

/** The outlines of an icon's own file; its place stays empty when they cannot be read. */
export function IconMark({ iconKey }: { iconKey: string }) {
  const { data } = useQuery({ ...iconFileQuery(iconKey), select: drawingOf })
  return (
    <svg aria-hidden viewBox={data?.viewBox} className="size-7 fill-current">
      <path d={data?.path} fillRule="evenodd" />
    </svg>
  )
}

function drawingOf(icon: unknown) {
  // Takes the layers of the first asset, the same ones that `withIcon` copies into a clip.
  const layers = recordsOf(recordsOf(fieldOf(icon, 'assets'))[0]?.layers)
  return {
    viewBox: `0 0 ${Number(fieldOf(icon, 'w'))} ${Number(fieldOf(icon, 'h'))}`,
    path: layers.flatMap(({ shapes }) => recordsOf(shapes).map(pathOf)).join(''),
  }
}

function pathOf(shape: JsonRecord): string {
  // Anything that is not a path is searched through its nested `it` shapes, at any depth.
  if (shape.ty !== 'sh') return recordsOf(shape.it).map(pathOf).join('')
  const { v, i, o } = fieldOf(shape, 'ks', 'k') as Record<'v' | 'i' | 'o', Points>
  // Handles are offsets from their vertex, while the `C` command takes absolute points: vertex
  // [10, 20] with handle [3, -5] gives 13,15.
  const handleOf = (handles: Points, at: number) => v[at]!.map((n, axis) => n + handles[at]![axis]!)
  const curves = v.map((_, at) => {
    // Wraps round to close the outline: with four points the last curve runs from point 3 to point
    // 0.
    const next = (at + 1) % v.length
    return `C${handleOf(o, at)} ${handleOf(i, next)} ${v[next]}`
  })
  return `M${v[0]}${curves.join('')}Z`
}
