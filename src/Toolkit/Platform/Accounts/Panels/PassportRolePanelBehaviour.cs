using Brimhold.Engine;
using Brimhold.Sdk.Account;
using ORN.Base.Foundation.UI.Framework;
using ORN.Core.Components.Session;
using Quarn.Runtime;

namespace Plateform;

/// <summary>Hears what a player does on the list of his characters.</summary>
public interface RoleSelectionDelegate
{
    void Select(string roleId);
    void Create();
    void Canceled();
}

/// <summary>
/// Lets a player whose account has several characters choose one, or make another. The last child of its "RoleList" is the template of the
/// buttons, and a "DialogPanel" beside the panel asks him before he goes on as somebody else.
/// </summary>
[HiddenFromScripts]
public class PassportRolePanelBehaviour : ORNBaseMonoBehaviour
{
    public const string TAG = "PassportRolePanelBehaviour";

    /// <summary>For a player who isn't in the game yet.</summary>
    private const int ChoosesDirectly = 1;

    public RoleSelectionDelegate? SelectionHandler { get; set; }

    private DialogBehaviour? Dialog => Transform.Parent?.Find("DialogPanel")?.GetComponent<DialogBehaviour>();

    public override bool CanClose() => true;
    public override bool HasChildDialog() => false;

    public override void SetLifeCycle(ORNBehaviourLifeCycleInterface? lifeCycle)
    {
    }

    public override void Close()
    {
        // The back key closes the list under an open question, whose answer would still count.
        if (Dialog is { showing: true } question)
            question.CancelClick();
        SelectionHandler?.Canceled();
        GameObject.SetActive(false);
    }

    /// <param name="scene">1 chooses at once; any other asks first.</param>
    public void ShowRoles(ORNSelfManagedCharacterResult? roleProfile, int scene)
    {
        if (Transform.Find("RoleList") is not { ChildCount: > 0 } list)
        {
            Log.Error("List object not found.");
            Close();
            return;
        }
        if (roleProfile == null)
        {
            Log.Error("Invalid roleProfile.");
            Close();
            return;
        }
        while (list.ChildCount > 1)
            DestroyNow(list.GetChild(0).GameObject);
        var template = list.GetChild(0).GameObject;
        template.GetComponent<Button>()!.Clicked.Clear();
        foreach (var userId in roleProfile.UserIds)
            AddButton(template, userId, () => OnRoleClick(userId, scene));
        if (roleProfile.UserIds.Count < roleProfile.Limit)
            AddButton(template, "创建", OnCreateClick);
        else
            Log.Info("{0}", "您已拥有 {roleProfile.UserIds.Count} 个角色，无法创建更多角色。");
        SetButton(template, "取消", Close);
        template.Transform.SetAsLastSibling();
        TivGlobalMonoBehaviour.ShareInstance()?.AddCommonMonoBehaviour(this);
        GameObject.SetActive(true);
    }

    private void OnCreateClick() => Ask("是否要创建新角色？", () =>
    {
        SelectionHandler?.Create();
        GameObject.SetActive(false);
    });

    private void OnRoleClick(string userId, int scene)
    {
        var session = KungfuInstance.Get().GetPreparedAccountManagementGuideline()?.CurrentSession();
        if (session?.GetUserId() == userId && session.GetLoginType() == ORNLoginType.ORNAccount)
            Show(new() { contentText = $"当前已经已以 {userId} 登录。", showCancelBtn = false });
        else if (scene == ChoosesDirectly)
            Choose(userId);
        else
            Ask($"是否要切换到 {userId} 登录?", () => Choose(userId));
    }

    private void Choose(string userId)
    {
        SelectionHandler?.Select(userId);
        GameObject.SetActive(false);
    }

    private void Ask(string question, System.Action confirmed) => Show(new() { contentText = question, confirmClick = _ => confirmed() });

    private void Show(ViewUtil.DialogConfig config)
    {
        if (Dialog is not { } dialog)
        {
            Log.Error("There is no DialogPanel beside {0}", Name);
            return;
        }
        dialog.Transform.SetAsLastSibling(); // this panel lies above all others
        dialog.ShowDialog(config);
    }

    private static void AddButton(GameObject template, string label, System.Action clicked) =>
        SetButton(Copy(template, template.Transform.Parent), label, clicked);

    private static void SetButton(GameObject button, string label, System.Action clicked)
    {
        button.GetComponentInChildren<Text>(true)!.text = label;
        button.GetComponent<Button>()!.Clicked.Clear();
        button.GetComponent<Button>()!.Clicked.Add(clicked);
        button.SetActive(true);
    }
}
