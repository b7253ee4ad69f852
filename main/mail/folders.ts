/*
 * Walks the mailbox's folder tree through Graph, parent before children, and flattens it into one
 * list in which `depth` alone tells the nesting. Each level costs one request, sent only where the
 * folder above reported children, and the caller's signal goes along with it.
 */
import type { MailFolder } from '../../bridge/records.ts'
import type { Graph, GraphPage } from './graph.ts'

const MAX_DEPTH = 3
const QUERY = '?$top=200&$select=id,displayName,totalItemCount,childFolderCount'

interface GraphFolder {
  id: string
  displayName: string
  totalItemCount?: number
  childFolderCount?: number
}

/** The folders of the mailbox, each followed by those that it holds. */
export function listFolders(graph: Graph, signal: AbortSignal): Promise<MailFolder[]> {
  async function children(path: string, depth: number): Promise<MailFolder[]> {
    const { value = [] } = await graph.json<GraphPage<GraphFolder>>(path + QUERY, { signal })
    const folders: MailFolder[] = []
    for (const { id, displayName, totalItemCount, childFolderCount } of value) {
      folders.push({ id, name: displayName, depth, total: totalItemCount ?? 0 })
      // Depth counts from 0, so a folder at depth 3 is still listed but not opened, whatever
      // number of children it reports.
      if (!childFolderCount || depth === MAX_DEPTH) continue
      folders.push(...(await children(`/me/mailFolders/${encodeURIComponent(id)}/childFolders`, depth + 1)))
    }
    return folders
  }
  return children('/me/mailFolders', 0)
}
