using Quarn.Runtime;

namespace Plateform;

/// <summary>Asks players how they like the game. There are no stars to give yet.</summary>
public class AppRatingHelper : TSingleton<AppRatingHelper>
{
    public string FeedbackWebPageURL => "";

    public void AppRating() => Log.Info("The game can't be rated yet");
}
