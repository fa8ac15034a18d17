using Velmoor.Engine.Assets;
using Velmoor.Engine.Ui;

namespace Velmoor.Game.Ui;

/// <summary>Makes a button open a popup.</summary>
public class PopUpUIHandler : Component
{
    /// <summary>The one on the same object when null.</summary>
    public Button? Button { get; set; }

    public string PopupPath { get; set; } = "";
    public int Index { get; set; }
    public bool FadeOtherUIs { get; set; }

    /// <summary>Leaves a copy that is open as it is.</summary>
    public bool PreventDuplicatePopup { get; set; }

    public virtual void OpenPopUpView() => OpenPopUpViewAndReturn();

    public virtual SceneObject? OpenPopUpViewAndReturn() => OpenPopUpViewAndReturn(Assets.Load<Template>(PopupPath));

    protected SceneObject? OpenPopUpViewAndReturn(Template? template)
    {
        if (template is null)
            return null;
        var open = PreventDuplicatePopup ? UIController.GetShowingUI(template.Name) : null;
        return open ?? UIController.PopupUI(template, Index, FadeOtherUIs);
    }

    protected override void OnStarted()
    {
        Button ??= Find<Button>();
        Button?.OnClick.Add(OpenPopUpView);
    }

    protected override void OnTeardown() => Button.OrNull()?.OnClick.Remove(OpenPopUpView);
}
