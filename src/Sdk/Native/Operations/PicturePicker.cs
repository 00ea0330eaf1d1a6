using System;
using System.IO;
using System.Threading.Tasks;
using Brimhold.Engine;
using Brimhold.Formats;
using Brimhold.Sdk.Panels;
using ORN.Base.Foundation.UI.Framework;
using ORN.Core.Components;

namespace Brimhold.Sdk.Native;

/// <summary>
/// A desktop's stand-in for the phone's gallery: it shows what lies in the player's folder for pictures, after some that come with the program.
/// </summary>
public sealed class PicturePicker : PhoneSheet
{
    private const string Cropper = "ORNSDK/Prefabs/Operations/ImageCropperYellowG";

    private static readonly string[] packaged = ["Queen", "Knight", "Ranger", "Wizard", "Smith", "Fox"];

    /// <summary>Only one is ever open: whoever taps twice wants one picture.</summary>
    private static PicturePicker? latest;

    private Action<string?>? chosen;
    private bool isTaken;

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
        if (Open<PicturePicker>("ORNSDK/Gallery/PicturePicker") is not { } picker)
        {
            chosen(null);
            return;
        }
        latest?.Refuse();
        latest = picker;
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

    protected override void OnDestroy()
    {
        base.OnDestroy();
        if (latest == this)
            latest = null;
    }

    private protected override void Refuse() => Decide(null);

    private void Fill(Action<string?> chosen)
    {
        this.chosen = chosen;
        Parts["Title"].GetComponent<Text>()!.text = ComponentManager.I18NCmpt().GetString("Image_Picker_Title") ?? "";
        Parts["Close"].GetComponent<Button>()!.Clicked.Add(Refuse);
        Parts["Cell"].GameObject.SetActive(false);
        foreach (var name in packaged)
        {
            if (BuiltIn.Load<Texture2D>("ORNSDK/Gallery/" + name) is { } picture)
                Add(picture, () => Decide(Save(name, picture)));
        }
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
        var cell = EngineObject.Copy(Parts["Cell"].GameObject, Parts["Content"]);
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
        Leave();
        tell(path);
    }
}
