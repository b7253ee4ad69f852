// Starts the version that the file "current" names, without a console. RUNTIME_OPTIONS comes from the packaging.
#include <stdio.h>
#include <wchar.h>
#include <windows.h>

#define LONGEST 32768

int WINAPI wWinMain(HINSTANCE self, HINSTANCE previous, PWSTR arguments, int show) {
  static wchar_t here[LONGEST], mark[LONGEST], runtime[LONGEST], command[LONGEST];
  char version[256] = "";
  GetModuleFileNameW(NULL, here, LONGEST);
  *wcsrchr(here, L'\\') = 0;
  swprintf(mark, LONGEST, L"%ls\\current", here);
  FILE *current = _wfopen(mark, L"r");
  if (current) {
    fscanf(current, "%255s", version);
    fclose(current);
  }
  swprintf(runtime, LONGEST, L"%ls\\versions\\%hs\\node.exe", here, version);
  swprintf(command, LONGEST, L"\"%ls\" %hs \"%ls\\versions\\%hs\\main\\main.js\" %ls", runtime, RUNTIME_OPTIONS, here,
           version, arguments);
  SetEnvironmentVariableW(L"NODE_OPTIONS", NULL);
  STARTUPINFOW start = {sizeof start};
  PROCESS_INFORMATION started;
  if (CreateProcessW(runtime, command, NULL, NULL, FALSE, CREATE_NO_WINDOW, NULL, NULL, &start, &started)) return 0;
  MessageBoxW(NULL, runtime, L"Quillbeam", MB_ICONERROR);
  return 1;
}
