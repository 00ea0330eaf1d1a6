using Brimhold.Engine;

namespace Plateform;

/// <summary>A message with two buttons, which says and offers what its <see cref="ViewUtil.DialogConfig"/> wants.</summary>
public class DialogBehaviour : Behaviour
{
    public Text? titleText, contentText, confirmText, cancelText;
    public Button? cancelBtn, confirmBtn;
    public ViewUtil.DialogConfig? config;
    public bool showing;

    public void UpdateView()
    {
        EngineLog.Write("DialogBehaviour UpdateView");
        if (!titleText || config == null)
            return;
        titleText.text = config.titleText;
        contentText!.text = config.contentText ?? "";
        confirmText!.text = config.ConfirmBtnText;
        cancelText!.text = config.cancelBtnText;
        confirmBtn!.GameObject.SetActive(config.showConfirmBtn);
        cancelBtn!.GameObject.SetActive(config.showCancelBtn);
    }

    public void ShowDialog(ViewUtil.DialogConfig config)
    {
        showing = true;
        this.config = config;
        UpdateView();
        GameObject.SetActive(true);
    }

    public void CancelClick()
    {
        showing = false;
        config?.cancelClick?.Invoke(this);
        HideDialog();
    }

    public void ConfirmClick()
    {
        showing = false;
        config?.confirmClick?.Invoke(this);
        HideDialog();
    }

    /// <summary>A dialog that a click has shown again stays.</summary>
    public void HideDialog()
    {
        if (!showing)
            GameObject.SetActive(false);
    }

    protected override void Start()
    {
        config ??= new ViewUtil.DialogConfig();
        cancelBtn?.Clicked.Add(CancelClick);
        confirmBtn?.Clicked.Add(ConfirmClick);
        UpdateView();
    }
}
