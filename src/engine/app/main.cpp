#include "core/CKCore.h"
#include "engine/app/Program.h"
#include "platform/Desktop.h"
#include "platform/Process.h"

int main(int a_i32Count, char** a_aszArguments)
{
    const i32 status =
        RunProgram(platform::JoinCommandLine({a_aszArguments, std::size_t(a_i32Count)}), *platform::CreateDesktop());
    ShutdownCore();
    return status;
}
