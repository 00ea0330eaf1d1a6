using System;
using System.Collections.Generic;
using System.IO;
using System.Threading.Tasks;
using Brimhold.Engine;
using Brimhold.Framework.Util;
using Brimhold.Sdk.Panels;
using ORN.Base.Foundation.UI.Framework;
using ORN.Core.Components;

namespace Brimhold.Sdk.Native;

/// <summary>
/// A desktop's stand-in for the phone's gallery: it shows what lies in the player's folder for pictures, after some that come with the program.
/// </summary>
public sealed class PicturePicker : Behaviour
{
    private const string Template = "ORNSDK/Gallery/PicturePicker", Cropper = "ORNSDK/Prefabs/Operations/ImageCropperYellowG";
    private const float ComeIn = 0.22f, GoAway = 0.16f;

    private static readonly string[] packaged = ["Queen", "Knight", "Ranger", "Wizard", "Smith", "Fox"];

    /// <summary>Only one is ever open: whoever taps twice wants one picture.</summary>
    private static PicturePicker? latest;

    private readonly Dictionary<string, RectTransform> parts = [];
    private Action<string?>? chosen;
    private double since;
    private bool isTaken, isLeaving;
    private SheetBackKey? backKey;

    /// <summary>Calls back with the path of a picture, a square one for a portrait, or null when the player wants none. Tests choose themselves.</summary>
    internal static Action<bool, Action<string?>> AskPlayer { get; set; } = Choose;

    private static void Choose(bool isPortrait, Action<string?> done) => Show(path =>
    {
        if (path == null || !isPortrait)
            done(path);
        else
            Crop(path, done);
    });

    private static void Show(Action<string?> chosen)
    {
        if (BuiltIn.Load<GameObject>(Template) is not { } template)
        {
            EngineLog.Error("There is no sheet on which to choose a picture");
            chosen(null);
            return;
        }
        var made = EngineObject.Copy(template);
        SceneManager.KeepAcrossScenes(made);
        latest?.Decide(null);
        latest = made.AddComponent<PicturePicker>();
        latest.Fill(chosen);
    }

    private static void Crop(string path, Action<string?> done)
    {
        if (ORNUILoader.InstantiateUIPrefab<ORNMarloImageCropperBehaviour>(Cropper) is not { } cropper)
        {
            done(null);
            return;
        }
        string? result = null;
        cropper.OnClose = () => done(result);
        // What can't be cut out the storage refuses, and the player hears why.
        cropper.Show(path, NativeAvatarConfiguration.PHOTO_SIZE, (isCut, _, portrait) => result = isCut ? Save("portrait", portrait!) : path);
    }

    private static string PathOf(string name) => $"{Folders.TemporaryCache}/pictures/{name}.png";

    private static string Save(string name, Texture2D picture)
    {
        var path = PathOf(name);
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        var file = picture.EncodePng();
        WholeFile.Write(path, file, file.Length);
        return path;
    }

    /// <summary>On a wide screen the words would be as small as its height is.</summary>
    protected override void Awake()
    {
        var scaler = GetComponent<CanvasScaler>()!;
        if (Screen.Width > Screen.Height)
            scaler.ReferenceSize = new Vector2(scaler.ReferenceSize.y, scaler.ReferenceSize.x);
    }

    protected override void Update()
    {
        var age = (float)(Time.UnscaledTime - since);
        Place(isLeaving ? 1 - Maths.Clamp01(age / GoAway) : Maths.Clamp01(age / ComeIn));
        if (isLeaving && age >= GoAway)
            Destroy(GameObject);
    }

    /// <summary>The game ends, or the window closes: then no picture is wanted.</summary>
    protected override void OnDestroy()
    {
        Decide(null);
        if (latest == this)
            latest = null;
    }

    private void Fill(Action<string?> chosen)
    {
        this.chosen = chosen;
        foreach (var part in GetComponentsInChildren<RectTransform>(true))
            parts.TryAdd(part.Name, part);
        parts["Title"].GetComponent<Text>()!.text = ComponentManager.I18NCmpt().GetString("Image_Picker_Title") ?? "";
        parts["Close"].GetComponent<Button>()!.Clicked.Add(() => Decide(null));
        parts["Shade"].GetComponent<Button>()!.Clicked.Add(() => Decide(null));
        parts["Cell"].GameObject.SetActive(false);
        foreach (var name in packaged)
        {
            if (BuiltIn.Load<Texture2D>("ORNSDK/Gallery/" + name) is { } picture)
                Add(picture, () => Decide(Save(name, picture)));
        }
        UIStackManager.Instance.OnUIShown(backKey = new SheetBackKey(this, () => Decide(null)));
        since = Time.UnscaledTime;
        Place(0);
        Task.Run(() =>
        {
            foreach ((var path, var preview) in GalleryFolder.Read(Environment.GetFolderPath(Environment.SpecialFolder.MyPictures), () => IsDestroyed))
                MainThread.Post(() => AddFile(path, preview));
        });
    }

    private void AddFile(string path, Color32[] preview)
    {
        if (IsDestroyed)
            return;
        var texture = new Texture2D(GalleryFolder.PreviewSize, GalleryFolder.PreviewSize);
        texture.SetPixels32(preview);
        texture.Apply();
        Add(texture, () =>
        {
            if (isTaken)
                return;
            isTaken = true;
            var copy = PathOf("chosen");
            Task.Run(() =>
            {
                var isPicture = GalleryFolder.Copy(path, copy);
                MainThread.Post(() => Decide(isPicture ? copy : path));
            });
        });
    }

    private void Add(Texture2D picture, Action take)
    {
        var cell = EngineObject.Copy(parts["Cell"].GameObject, parts["Content"]);
        var side = Math.Min(picture.Width, picture.Height);
        cell.Transform.Find("Picture")!.GetComponent<Image>()!.Sprite = Sprite.Create(
            picture, new Rect((picture.Width - side) / 2, (picture.Height - side) / 2, side, side), new Vector2(0.5f, 0.5f));
        cell.GetComponent<Button>()!.Clicked.Add(take);
        cell.SetActive(true);
    }

    private void Decide(string? path)
    {
        if (chosen is not { } tell)
            return;
        chosen = null;
        UIStackManager.Instance.OnUIClosed(backKey);
        (isLeaving, since) = (true, Time.UnscaledTime);
        tell(path);
    }

    private void Place(float share)
    {
        var shown = 1 - (1 - share) * (1 - share) * (1 - share);
        var sheet = parts["Sheet"];
        sheet.AnchoredPosition = new Vector2(0, Maths.Lerp(-sheet.Rect.height - 40, 36, shown));
        parts["Shade"].GetComponent<CanvasGroup>()!.Alpha = shown;
    }
}
