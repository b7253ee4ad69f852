// What stands under Wine in the place of three things that a real Windows has. One source, built once for each name.
#include <winsock2.h>
#include <windows.h>
#include <io.h>
#include <stdio.h>
#include <stdlib.h>

#ifdef BROWSER
// The browser: tells relay.ts its command line, then carries the bytes of its two pipes there and back.
static SOCKET relay;

static void hand(const char *bytes, int size) {
  for (int sent; size > 0; bytes += sent, size -= sent)
    if ((sent = send(relay, bytes, size, 0)) <= 0) ExitProcess(3);
}

static DWORD WINAPI carryRequests(void *pipe) {
  static char bytes[65536];
  DWORD size;
  while (ReadFile(pipe, bytes, sizeof bytes, &size, NULL) && size > 0) hand(bytes, size);
  ExitProcess(0);
}

int main(void) {
  static char bytes[131072];
  WSADATA data;
  WSAStartup(MAKEWORD(2, 2), &data);
  relay = socket(AF_INET, SOCK_STREAM, 0);
  struct sockaddr_in address = {.sin_family = AF_INET, .sin_port = htons(atoi(getenv("BROWSER_RELAY")))};
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  if (connect(relay, (struct sockaddr *)&address, sizeof address)) return 2;
  // With the zero at its end, as every message on the pipes.
  hand(bytes, WideCharToMultiByte(CP_UTF8, 0, GetCommandLineW(), -1, bytes, sizeof bytes, NULL, NULL));
  CreateThread(NULL, 0, carryRequests, (HANDLE)_get_osfhandle(3), 0, NULL);
  HANDLE answers = (HANDLE)_get_osfhandle(4);
  for (int size; (size = recv(relay, bytes, sizeof bytes, 0)) > 0;)
    for (DWORD written = 0, now; written < (DWORD)size; written += now)
      if (!WriteFile(answers, bytes + written, size - written, &now, NULL)) return 4;
  return 0;
}
#endif

#ifdef POWERSHELL
// PowerShell: adds what it was asked to C:\desk\asked, a line each. Whoever asks for a dialog waits for C:\desk\answer.
int main(void) {
  static wchar_t texts[32768];
  static char line[131072];
  GetEnvironmentVariableW(L"QUILLBEAM_DIALOG", texts, 32768);
  WideCharToMultiByte(CP_UTF8, 0, texts, -1, line, sizeof line, NULL, NULL);
  FILE *asked = fopen("C:\\desk\\asked", "ab");
  fprintf(asked, "%s\n", line);
  fclose(asked);
  if (strstr(line, "\"target\":")) return 0;
  for (;; Sleep(50)) {
    // Renamed into its place, it is there whole.
    FILE *answer = fopen("C:\\desk\\answer", "rb");
    if (!answer) continue;
    size_t size = fread(line, 1, sizeof line, answer);
    fclose(answer);
    remove("C:\\desk\\answer");
    fwrite(line, 1, size, stdout);
    return 0;
  }
}
#endif

#ifdef RANDOM
// A function that Debian's Wine lacks.
BOOLEAN NTAPI SystemFunction036(PVOID bytes, ULONG size);
__declspec(dllexport) BOOL WINAPI ProcessPrng(PBYTE bytes, SIZE_T size) { return SystemFunction036(bytes, size); }
#endif
