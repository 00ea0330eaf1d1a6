using Brimhold.Engine;

namespace Plateform;

/// <summary>Names and keys of the SDK's demonstration scene. The game reads only <see cref="UIRootPath"/>, below which its panels stand.</summary>
[HiddenFromScripts]
public static class Constants
{
    public const string UIRootPath = "RootCanvas";
    public const string LAST_LOGIN_TYPE = "last_login_type";

    /// <summary>The store's public key; a setting of that scene.</summary>
    public static string GoogleplayKey = "";

    public static class ORNDefault
    {
        /// <inheritdoc cref="GoogleplayKey"/>
        public static string GoogleplayToken = "";
    }
}
