namespace Plateform;

/// <summary>The platform's own signs on the screen.</summary>
public static class ViewUtil
{
    /// <summary>Whether the platform asks the player to wait.</summary>
    public static bool IsLoading { get; private set; }

    public static void ShowLoading() => IsLoading = true;

    public static void HideLoading() => IsLoading = false;
}
