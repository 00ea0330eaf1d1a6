using Brimhold.Engine;
using ORN.Base.Foundation.Extensions.Components;
using ORN.Base.Foundation.UI.Framework;
using ORN.Base.Foundation.UIHelper;
using ORN.Bridge;
using ORN.Foundation.Helpers;
using ORN.Foundation.Wrappers.Center;
using ORN.ResourceStorage;
using Xunit;

namespace Brimhold.Sdk.Tests.Foundation.Ui;

public class PartsTests
{
    [Fact]
    public void PartsAreFoundByNameEvenWhenTheyAreHidden()
    {
        using var stage = new Stage();
        GameObject root = Add("Part", null), hidden = Add("Inner", root), first = Add("Part", hidden), second = Add("Label", root);
        hidden.SetActive(false);
        var label = first.AddComponent<Text>();
        label.GameObject.Name = "Label";
        Assert.Same(label, root.BindChildComponent<Text>(null, "Label"));
        Assert.Same(second, root.BindChildGameObject(second, "Part"));
        Assert.Same(root, root.BindChildGameObject(null, "Part"));
        Assert.Null(root.BindChildComponent<Text>(null, "Inner"));
        Assert.Same(hidden, root.BindScriptComponent<Text>("Inner")!.GameObject);
        Assert.Null(root.BindScriptComponent<Text>(""));
        Assert.Same(label, GameObjectExtend.GetComponent<Text>(root, "Inner/Label"));
        Assert.Null(GameObjectExtend.GetComponent<Text>(root, "Nowhere"));
        Assert.Same(label, GameObjectComponentHelper.TryAttachingScript<Text>(first));
        Assert.Null(GameObjectComponentHelper.TryAttachingScript<Text>((GameObject?)null));
        Assert.NotNull(root.GetAttachedScript<Transform>());

        static GameObject Add(string name, GameObject? parent)
        {
            var made = new GameObject(name, typeof(RectTransform));
            made.Transform.SetParent(parent?.Transform, false);
            return made;
        }
    }

    [Fact]
    public void ALanguageGetsItsFontWhereAFilterAllowsIt()
    {
        var fonts = new DefaultFontInfoProvider().SetOverridingFont("th", "Thai");
        Assert.Equal("Thai", fonts.GetFontPath("th", "Title", ""));
        Assert.Null(fonts.GetFontPath("en", "Title", ""));
        fonts.AddOverridingFilter((_, name) => name == "Title").SetOverridingFont("", "Common");
        Assert.Equal("Thai", fonts.GetFontPath("th", "Title", ""));
        Assert.Equal("Common", fonts.GetFontPath("th", "Text", ""));
        Assert.Equal("Common", fonts.SetOverridingFont("th", "").GetFontPath("th", "Title", ""));
    }

    [Fact]
    public void OnlyValuesThatCanBeReadAgainAreStored()
    {
        using var stage = new Stage();
        LocalStorageBridge.Write("orn.sdk.a", 5_000_000_000);
        LocalStorageBridge.Write<object>("orn.sdk.b", true);
        LocalStorageBridge.Write("orn.sdk.c", 1.5);
        LocalStorageBridge.Write<string?>("orn.sdk.d", null);
        Assert.Equal((5_000_000_000, true, false, false),
            (LocalStorage.ReadLong("orn.sdk.a"), LocalStorage.ReadBoolean("orn.sdk.b"), LocalStorage.HasKey("orn.sdk.c"), LocalStorage.HasKey("orn.sdk.d")));
    }

    [Fact]
    public void PermissionsAreAskedThroughTheWrapper()
    {
        using var stage = new Stage();
        Assert.False(VEXAWrapperCenterHelper.CallReturnResult("PermissionsHelper_hasPermission", null, "nothing", false));
        Assert.True(VEXAWrapperCenterHelper.CallReturnResult("PermissionsHelper_hasPermission", """{"permission":"x"}""", "result", false));
        Assert.Equal("me", VEXAWrapperCenterHelper.GetValueFromJson("""{"code":3,"data":{"result":"you"}}""", "result", "me"));
        Assert.Equal("you", VEXAWrapperCenterHelper.GetValueFromJson("""{"data":{"result":"you"}}""", "result", "me"));
        string? answer = null;
        VEXAWrapperCenterHelper.Call("PermissionsHelper_requestPermission", """{"permission":"x","requestCode":"1"}""", result => answer = result);
        stage.Frame(2);
        Assert.Contains("\"method\":\"onPermissionGranted\"", answer);
    }

    [Fact]
    public void EnumerationsOfThePhoneBecomeOursAndBack()
    {
        JavaClasses.Add("test.Status", typeof(PhoneStatus));
        var denied = ResourceStorageAndroidHelper.AndroidEnumObjectFromEnumType("test.Status", Status.Denied);
        Assert.Equal(Status.Denied, ResourceStorageAndroidHelper.EnumTypeFromJavaEnumObject(denied, Status.Uploading));
        Assert.Same(denied, ResourceStorageAndroidHelper.AndroidEnumObjectFromEnumType("test.Status", Status.Denied));
        using var type = new JavaClass("test.Status");
        Assert.Equal(Status.Uploading, ResourceStorageAndroidHelper.EnumTypeFromJavaEnumObject(type.GetStatic<JavaObject>("UPLOADING"), Status.Denied));
        Assert.Equal(Status.Denied, ResourceStorageAndroidHelper.EnumTypeFromJavaEnumObject(type.GetStatic<JavaObject>("Lost"), Status.Denied));
        Assert.Equal(Status.Denied, ResourceStorageAndroidHelper.EnumTypeFromJavaEnumObject(null, Status.Denied));
        Assert.Null(ResourceStorageAndroidHelper.AndroidEnumObjectFromEnumType("test.Status", Status.Uploading));
        Assert.Null(ResourceStorageAndroidHelper.AndroidEnumObjectFromEnumType("test.Nowhere", Status.Denied));
    }

    private enum Status
    {
        Uploading,
        Denied,
    }

    private enum PhoneStatus
    {
        UPLOADING,
        Denied,
        Lost,
    }
}
