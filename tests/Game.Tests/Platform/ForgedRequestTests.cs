using System;
using System.IO;
using Brimhold.Engine;
using Brimhold.Game.Tests.Startup;
using Brimhold.Realm.Services;
using Brimhold.Sdk.Payment;
using Brimhold.Toolkit.Script;
using Xunit;

namespace Brimhold.Game.Tests.Platform;

/// <summary>What a changed client, which has all keys that the game has, gets from a realm: only what is its player's.</summary>
public sealed class ForgedRequestTests(PackedSample sample) : IClassFixture<PackedSample>
{
    [Fact]
    public void AnothersCharacterPicturesAndFilesStayHis()
    {
        using var stage = new StartStage(sample);
        stage.Enter("Elira");

        var sold = """{"orderId":"o1","productId":"1002"}""";
        var purchase = new ORNIAPPurchase { orderId = "o1", sku = "1002", originalJson = sold, signature = StoreSignature.Sign(sold) };
        var answer = "";
        new PurchaseGatewayService().SubmitForGooglePlay(ORNPaymentType.GooglePlay, purchase, SampleGame.Id, "80000", "1", "Elira",
            """{"u_id":"80000","server_id":1,"cha_id":"Elira"}""", (error, _, _) => answer = error.GetCode());
        stage.WaitFor(() => answer == "0", "the gateway");
        Assert.Equal("80000", Assert.Single(stage.Server.Services.PaymentGateway.Orders).Character);

        const string Impossible = "6";
        Assert.Equal(Impossible, Wear(stage, "80000-0123456789abcdef0123456789abcdef"));

        File.WriteAllText(stage.Server.Options.DataFolder + "/pictures.txt", "secret");
        Directory.CreateDirectory(stage.Server.Options.DataFolder + "/pictures");
        File.WriteAllText(stage.Server.Options.DataFolder + "/pictures/page", "<html>");
        foreach (var id in (string[])["../pictures.txt", "../certificate.pfx", "/etc/passwd", "page"])
        {
            var request = WebRequest.Get($"https://realm/pictures?id={Uri.EscapeDataString(id)}&key={PictureStore.KeyOf(id)}").Send();
            stage.WaitFor(() => request.IsDone, "the picture store");
            Assert.Equal((id, 404), (id, request.Status));
        }

        foreach (var path in (string[])["common/translation/get", "ea/message/v1/sendMessage"])
        {
            var flood = new WebRequest($"https://realm/{path}", "POST");
            flood.SetBody(new byte[1 << 20]);
            flood.Send();
            stage.WaitFor(() => flood.IsDone, path);
            Assert.True(flood.Status == 413 || flood.IsNetworkError, path); // the connection may break before the answer has been read
        }
    }

    /// <returns>the number of the realm's refusal</returns>
    private static string Wear(StartStage stage, string id)
    {
        var lua = ScriptLuaModule.LuaModule!.Env!;
        lua.Run($"require('server').ask('Wear', {{ portrait = {{ id = '{id}', key = '{PictureStore.KeyOf(id)}' }} }}, function(answer) refusal = answer and answer.refusal end)", "test");
        stage.WaitFor(() => lua.Run("return refusal", "test")[0] != null, "the realm's decision");
        return Convert.ToString(lua.Run("return math.tointeger(refusal)", "test")[0])!;
    }
}
