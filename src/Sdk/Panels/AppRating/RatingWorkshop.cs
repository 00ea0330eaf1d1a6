using System;
using System.Collections.Generic;
using Brimhold.Sdk.Services;
using ORN.Core.Components;

namespace Brimhold.Sdk.Panels;

/// <summary>The two ways of asking what a player thinks, for the developers' console, whatever the configuration says. Words that are sent there arrive.</summary>
internal static class RatingWorkshop
{
    private static ORNDistributorAppStore Store => new(ComponentManager.DataCenterCmpt().Configuration.GameId)
    {
        Name = "the market",
        WebURL = "https://pages.brimhold.example/pages/market",
    };

    public static IEnumerable<(string Name, Action Show)> Panels()
    {
        yield return ("Opinion", () => Prepare().GetStandardRatingView(new ORNStandardAppRating(ComponentManager.DataCenterCmpt().Configuration, Store, false))?.ShowUIPanel());
        yield return ("Stars in the store", () => Prepare().GetMinimizedRatingView(new ORNMinimizedAppRating(Store, false))?.ShowUIPanel());
    }

    private static ORNAppRatingUIController Prepare() => new(new MarloAppRatingViewFactory(null), new AppRatingUIModel(null, false));
}
