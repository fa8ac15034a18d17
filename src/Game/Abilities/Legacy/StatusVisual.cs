using Velmoor.Game.Abilities.Rows;
using Velmoor.Game.Actors;

namespace Velmoor.Game.Abilities.Legacy;

/// <summary>The effect that an ability of the older form hangs on its receiver.</summary>
internal sealed class StatusVisual
{
    private SceneObject? _effect;
    private Transform? _marker;

    public void Show(AbilityData row, GameActor? receiver)
    {
        Hide();
        if (row.StatusEffectPrefabPath.Length == 0 || receiver is not CharacterActor character
            || AssetManager.LoadAsset<Template>(row.StatusEffectPrefabPath) is not { } template)
            return;

        _marker = character.View.GetStatusMarker(row.GetStatusEffectPosition()) ?? character.Transform;
        _effect = PoolingSystem.Instance.GetInactiveObjectFromPool(template, childOfPoolingSystem: false);
        _effect.SetParent(_marker.Object);
        _effect.Transform.LocalPosition = Vector3.Zero;
        _effect.Transform.LocalRotation = Quaternion.Identity;
        _effect.Active = true;
    }

    public void Hide()
    {
        // Under a hidden character it counts as idle, and somebody else may have rented it meanwhile.
        if (_effect.Exists() && _effect.Parent == _marker?.Object)
            PoolingSystem.Instance.ReturnObjectToPool(_effect, 0f, childOfPoolingSystem: true);
        _effect = null;
    }
}
