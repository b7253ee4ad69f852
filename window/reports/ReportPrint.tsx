/** One report as its A4 document, in a hidden page of its own that is printed. */
export function ReportPrint(_: { siteId: string; reportId: string }) {
  return null
}
