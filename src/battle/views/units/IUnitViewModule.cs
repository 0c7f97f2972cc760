namespace Orrery.Views;

/// <summary>A script on a unit view's object that shows something more about the unit.</summary>
public interface IUnitViewModule
{
    /// <summary>Called when the view begins to show a unit.</summary>
    void OnInitialize();

    void OnDeInitialize();

    /// <summary>Called in each frame in which the unit is seen.</summary>
    void ApplyState(float deltaTime, bool immediately);
}
