/*
 * Tells whether a file exists, without opening it; folders give false.
 */
using System.IO;
using Brimhold.Engine;

namespace Brimhold.Sdk.Native;

[JavaName("com.orn.wrapper.sdk.incident.ORNIncidentChecker")]
public static class NativeIncidentChecker
{
    public static bool canReadFile(string path) => File.Exists(path);
}
