using System;
using System.Net;

namespace Brimhold.Realm.Services;

/// <summary>Pages that know the player by the token in their address: the forum, the payment talk, the survey and the devices.</summary>
internal static class PlayerPages
{
    public static ServiceAnswer Forum(ServiceRequest request) => ServicePages.Page("The forum", $"""
        <h1>The forum</h1>
        <p>{Greet(request)}</p>
        <h3>Wolves at the east gate</h3><p>Seen twice this week. Bring a torch, and don't bring the sheep.</p>
        <h3>Who has borrowed my ladder?</h3><p>It is the long one. The bell tower isn't finished yet.</p>
        <hr><p><a href="javascript:closeView()">Back to the game</a></p>
        """);

    public static ServiceAnswer PaymentTalk(ServiceRequest request) => ServicePages.Page("The treasurer listens", $"""
        <h1>The treasurer listens</h1>
        <p>{Greet(request)} Did something that you have paid for not come?</p>
        <p>He already knows your device: {WebUtility.HtmlEncode(request["game_info"])}</p>
        <hr><p><a href="javascript:closeView()">Back to the game</a></p>
        """);

    public static ServiceAnswer Devices(ServiceRequest request) => ServicePages.Page("Your devices", $"""
        <h1>The keys to your hold</h1>
        <p>{Greet(request)} This device has one.</p>
        <p>Link an account to your hold, and it opens the gate for you on any other device, too.</p>
        <hr><p><a href="javascript:closeView()">Back to the game</a></p>
        """);

    public static ServiceAnswer Survey(ServiceRequest request) => request["answer"].Length > 0
        ? ServicePages.Page("Thank you", """
            <h1>Thank you</h1>
            <p>The chronicler has written it down. <a href="javascript:surveyComplete()">Put your seal under it</a></p>
            <hr><p><a href="javascript:closeWebView()">Back to the game</a></p>
            """)
        : ServicePages.Page("A question at the gate", $"""
            <h1>How does the hold please you?</h1>
            <p>{Greet(request)}{(request["bonus"] == "1" ? " There is a small reward for an answer." : "")}</p>
            <ul><li>{Answer(request, "It feels like home")}</li><li>{Answer(request, "The beds are hard")}</li><li>{Answer(request, "More cheese, please")}</li></ul>
            <hr><p><a href="javascript:closeWebView()">I'd rather not say</a></p>
            """);

    private static string Answer(ServiceRequest request, string text) => $"<a href=\"{request.Path}?key={Uri.EscapeDataString(request["key"])}&answer={Uri.EscapeDataString(text)}\">{text}</a>";

    private static string Greet(ServiceRequest request)
    {
        if (request.User is not { } user)
            return "Welcome, stranger.";
        return $"Welcome, {WebUtility.HtmlEncode(request["name"] is { Length: > 0 } name ? name : "traveller " + user)}.";
    }
}
