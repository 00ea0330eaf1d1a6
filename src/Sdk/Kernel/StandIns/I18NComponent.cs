using ORN.Base.Foundation.UI.Framework;

namespace ORN.Core.Components;

/// <summary>The SDK's texts in the player's language.</summary>
public class I18NComponent
{
    public string? GetString(string key) => ORNUIFramework.Instance.GetI18NString(key);

    public string? CurrentLanguage() => ORNUIFramework.Instance.GetCurrentLanguage();
}
