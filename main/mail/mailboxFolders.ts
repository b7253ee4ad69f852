import type { MailFolder } from '../../bridge/bridgeRecords.ts'
import type { Graph, GraphPage } from './microsoftGraph.ts'

const MAX_DEPTH = 3
const QUERY = '?$top=200&$select=id,displayName,totalItemCount,childFolderCount'

interface GraphFolder {
  id: string
  displayName: string
  totalItemCount?: number
  childFolderCount?: number
}

/**
 * The folders that may be a site's own, each followed by those that it holds. The inbox is none: its mail is about
 * everything. Those in it stand where it would.
 */
export async function listFolders(graph: Graph, signal: AbortSignal): Promise<MailFolder[]> {
  // Its name depends on the user's language. Where it can't be told from the others, it is listed like them.
  const inbox = await graph.json<{ id: string }>('/me/mailFolders/inbox?$select=id', { signal }).catch(() => null)

  async function children(path: string, depth: number): Promise<MailFolder[]> {
    const { value = [] } = await graph.json<GraphPage<GraphFolder>>(path + QUERY, { signal })
    const folders: MailFolder[] = []
    for (const { id, displayName, totalItemCount, childFolderCount } of value) {
      const isInbox = id === inbox?.id
      if (!isInbox) folders.push({ id, name: displayName, depth, total: totalItemCount ?? 0 })
      if (!childFolderCount || depth === MAX_DEPTH) continue
      const inside = `/me/mailFolders/${encodeURIComponent(id)}/childFolders`
      folders.push(...(await children(inside, isInbox ? depth : depth + 1)))
    }
    return folders
  }
  return children('/me/mailFolders', 0)
}
